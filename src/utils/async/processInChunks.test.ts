/*
 * Checks with real timers that long work leaves room for other events, within one list and across
 * many short ones.
 */
import { processInChunks, yieldToEventLoop } from './processInChunks';

function busyFor(ms: number) {
  // Blocks the thread, so no timer can run meanwhile.
  for (const end = performance.now() + ms; performance.now() < end;);
}

test('lets timers run between two chunks, and keeps the order of the items', async () => {
  const order: (number | string)[] = [];
  setTimeout(() => order.push('a touch'));
  // Two items take 10 ms, more than a chunk's 8, so the timer gets its turn before the last item.
  await processInChunks([1, 2, 3, 4], (item) => {
    order.push(item);
    busyFor(5);
  });
  expect(order.filter(Number)).toEqual([1, 2, 3, 4]);
  expect(order.at(-1)).toBe(4);
  expect(order).toContain('a touch');
});

test('many short lists in a row count as one long list', async () => {
  // Starts without a chunk left over from the test before.
  await yieldToEventLoop();
  let isTouched = false;
  setTimeout(() => (isTouched = true));
  for (let list = 0; list < 20; list++) await processInChunks([1], () => busyFor(1));
  expect(isTouched).toBe(true);
});
