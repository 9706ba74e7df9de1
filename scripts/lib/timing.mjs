/** Returns milliseconds. */
export async function time(work) {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

/**
 * Sorts the given array itself. Of an even count it takes the upper middle: 4, 1, 3, 2 gives 3.
 */
export const median = (times) => times.sort((a, b) => a - b)[times.length >> 1];
