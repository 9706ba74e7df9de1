/*
 * Checks the switch that cuts the app off from the network. Each test hands disableNetworkIf a
 * promise and puts a mock in place of the global fetch, so a request that gets through is seen as
 * a call of the mock. The first test settles the promise before anything is sent, the second one
 * leaves it open while a request waits.
 */
import { fetchInWorker } from '@/platform/http/fetchInWorker';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { disableNetworkIf } from '@/platform/http/offline';
import { NetworkService } from './NetworkService';

const request = { url: 'https://node.example', headers: {}, timeout: 1000 };
const fetchMock = jest.fn();

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  jest.spyOn(console, 'warn').mockReturnValue();
  // A new Response for each call, because a body can be read only once.
  fetchMock.mockReset().mockImplementation(async () => new Response('{}'));
  globalThis.fetch = fetchMock;
});

test('on an offline phone no part of the app sends a request', async () => {
  disableNetworkIf(Promise.resolve(true));
  const network = NetworkService.getInstance('algorand-mainnet');
  const requests = [
    () => fetchBytes(request),
    () => fetchInWorker(request),
    () => network.getSuggestedParams(),
    () => network.getAccountRekeyInfo('A'.repeat(58)),
  ];
  for (const send of requests) await expect(send()).rejects.toThrow();
  // The health check may resolve or reject here. Only the missing fetch counts.
  await network.checkNetworkHealth().catch(() => undefined);
  expect(fetchMock).not.toHaveBeenCalled();
});

test('requests wait until it is known whether the phone stays offline', async () => {
  let decide!: (isOffline: boolean) => void;
  disableNetworkIf(new Promise((resolve) => (decide = resolve)));
  const response = fetchBytes(request);
  // Lets the queued promise callbacks run first. A request that did not wait would have reached
  // fetch by now.
  await new Promise(setImmediate);
  expect(fetchMock).not.toHaveBeenCalled();
  decide(false);
  expect(await response).toMatchObject({ ok: true });
});
