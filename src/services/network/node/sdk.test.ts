import { deferClient } from './sdk';

afterEach(() => jest.useRealTimers());

test.each([
  ['a payment', 'sendRawTransaction', 30_000],
  ['the next round', 'statusAfterBlock', 90_000],
])('a node that stays silent is given up, for %s after a while', async (_, request, limit) => {
  jest.useFakeTimers();
  const untilAborted = (headers: unknown, { signal }: { signal: AbortSignal }) =>
    new Promise((_, reject) => signal.addEventListener('abort', () => reject(signal.reason)));
  const client = deferClient(async () => ({ [request]: () => ({ do: untilAborted }) })) as Record<
    string,
    () => { do(): Promise<unknown> }
  >;
  const gaveUp = jest.fn();
  client[request]!().do().catch(gaveUp);
  await jest.advanceTimersByTimeAsync(limit - 1);
  expect(gaveUp).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(gaveUp).toHaveBeenCalled();
});
