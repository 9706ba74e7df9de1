/** Of both networks. */
const SECONDS_PER_ROUND = 2.8;

/**
 * How long the networks take for these rounds, in whole seconds. Calculated with integers: with 2.8, which is not exact
 * in floating point, a full day could be a second short.
 */
export const secondsOf = (rounds: number): number =>
  Math.floor((rounds * (SECONDS_PER_ROUND * 10)) / 10);

/** When these rounds will be over, in ms since the epoch. In full minutes, as people see no seconds and must not be too early. */
export const endOfRounds = (rounds: number): number =>
  Math.ceil((Date.now() + secondsOf(rounds) * 1000) / 60_000) * 60_000;
