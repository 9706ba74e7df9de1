import { Algodv2 } from 'algosdk';

import { RequestFailure } from '@/utils/errors/RequestFailure';
import { createHttpClient } from './httpClient';
import { createLazyClient, requestRawJson } from './sdk';

const NODE = 'http://node.example';
const algod = createLazyClient(async () => new Algodv2(createHttpClient(NODE, {}), NODE));
const payment = new Uint8Array(1);

afterEach(() => {
  jest.useRealTimers();
  jest.restoreAllMocks();
});

test.each([
  ['a payment', () => algod.sendRawTransaction(payment).do(), 30_000],
  ['the next round', () => algod.statusAfterBlock(1).do(), 90_000],
])('a node that stays silent is given up, for %s after a while', async (_, ask, limit) => {
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockImplementation(
    (_url, options) =>
      new Promise((_resolve, reject) => {
        // In the words of a phone
        options!.signal!.onabort = () => reject(new Error('Request has been canceled'));
      }),
  );
  const gaveUp = jest.fn();
  ask().catch(gaveUp);
  await jest.advanceTimersByTimeAsync(limit - 1);
  expect(gaveUp).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(gaveUp).toHaveBeenCalledWith(new RequestFailure('timeout'));
});

test.each([
  ['asked for again', () => algod.status().do(), 2],
  ['asked for again, when it is read plainly', () => requestRawJson(algod.status()), 2],
  ['not, when it is that to a payment', () => algod.sendRawTransaction(payment).do(), 1],
])('an answer that broke off is %s', async (_, ask, times) => {
  const asked = jest.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response('{"l'));
  await expect(ask()).rejects.toEqual(new RequestFailure('truncated'));
  expect(asked).toHaveBeenCalledTimes(times);
});
