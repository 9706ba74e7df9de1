/*
 * Checks how requests of the lazily created SDK client end when fetch stays silent, fails or
 * answers with something else: after what time, after how many calls and with which
 * RequestFailure. One client serves the whole file, while each test mocks fetch for itself and the
 * mocks are restored after it.
 */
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

// The payment gets the HTTP client's own limit, while `send` passes a longer one for a chain that
// starts with `statusAfterBlock`.
test.each([
  ['a payment', () => algod.sendRawTransaction(payment).do(), 30_000],
  ['the next round', () => algod.statusAfterBlock(1).do(), 90_000],
])('a request for %s times out after its own limit', async (_, request, limit) => {
  jest.useFakeTimers();
  jest.spyOn(globalThis, 'fetch').mockImplementation(
    (_url, options) =>
      new Promise((_resolve, reject) => {
        // Phones reject with an error of their own instead of an AbortError
        options!.signal!.onabort = () => reject(new Error('Request has been canceled'));
      }),
  );
  const onFailure = jest.fn();
  request().catch(onFailure);
  // The wait for a round is still pending after 89,999 ms and fails one millisecond later, so no
  // second attempt follows a timeout.
  await jest.advanceTimersByTimeAsync(limit - 1);
  expect(onFailure).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(onFailure).toHaveBeenCalledWith(new RequestFailure('timeout'));
});

const lost = async () => {
  throw new TypeError('fetch failed');
};

// `answer` is a function because the body of a Response can be read only once, and a repeated
// request needs a new one.
describe.each([
  ['a truncated response', 'truncated', async () => new Response('{"l')],
  ['a lost request', 'noConnection', lost],
] as const)('after %s', (_, reason, answer) => {
  test.each([
    ['a status request is sent again', () => algod.status().do(), 2],
    ['a raw JSON request is sent again', () => requestRawJson(algod.status()), 2],
    ['a payment is not submitted again', () => algod.sendRawTransaction(payment).do(), 1],
  ])('%s', async (_name, request, times) => {
    const fetch = jest.spyOn(globalThis, 'fetch').mockImplementation(answer);
    await expect(request()).rejects.toEqual(new RequestFailure(reason));
    expect(fetch).toHaveBeenCalledTimes(times);
  });
});

test.each([
  ['the status', () => algod.status().do()],
  ['the parameters of transactions', () => algod.getTransactionParams().do()],
  ['an account', () => algod.accountInformation('A').do()],
  ['a submission', () => algod.sendRawTransaction(payment).do()],
])('what a gateway answers in a node’s place is not taken for %s', async (_, request) => {
  const answer = async () => Response.json({ message: 'Log in to use this network' });
  jest.spyOn(globalThis, 'fetch').mockImplementation(answer);
  await expect(request()).rejects.toEqual(new RequestFailure('truncated'));
});

test('without a network, only the first request is sent again', async () => {
  // The clock stands still a minute ahead, so losses in the tests above lie well in the past.
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 60_000);
  const fetch = jest.spyOn(globalThis, 'fetch').mockImplementation(lost);
  // The calls add up: two for the first request, then one for each of the next two.
  for (const times of [2, 3, 4]) {
    await expect(algod.status().do()).rejects.toEqual(new RequestFailure('noConnection'));
    expect(fetch).toHaveBeenCalledTimes(times);
  }
});
