/** Of both networks. */
const SECONDS_PER_ROUND = 2.8;

/**
 * How long the networks take for these rounds, in whole seconds. Calculated with integers: with 2.8, which is not exact
 * in floating point, a full day could be a second short.
 */
export const secondsOf = (rounds: number): number =>
  Math.floor((rounds * (SECONDS_PER_ROUND * 10)) / 10);
