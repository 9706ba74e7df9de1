import { inTurns } from './inTurns';

test('long work lets others have their turn, and keeps its order', async () => {
  const order: (number | string)[] = [];
  setTimeout(() => order.push('a touch'));
  await inTurns([1, 2, 3, 4], (item) => {
    order.push(item);
    for (const end = performance.now() + 5; performance.now() < end;);
  });
  expect(order.filter(Number)).toEqual([1, 2, 3, 4]);
  expect(order.at(-1)).toBe(4);
  expect(order).toContain('a touch');
});
