// Shared by the benchmarks.

/** Set by the test that starts every benchmark with the least work, to see that it still runs. */
export const isTrial = process.env.BENCH_TRIAL === '1';

export const rounds = (usual) => (isTrial ? 1 : usual);

/** Returns milliseconds. */
export async function time(work) {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

export const median = (times) => times.sort((a, b) => a - b)[times.length >> 1];

/** For work in chunks: on a busy machine it may wait for a core after each of them, which the median would include. */
export const fastest = (times) => Math.min(...times);

/** Prints the results and ends the process. A trial doesn't compare them with their goals. */
export function report(results) {
  for (const { name, value, goal } of results) {
    console.log(`${name}: ${value.toFixed(2)} (goal ${goal} or less)`);
  }
  const isFine = ({ value, goal }) => (isTrial ? Number.isFinite(value) : value <= goal);
  process.exit(results.every(isFine) ? 0 : 1);
}
