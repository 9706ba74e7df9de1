import { fetchInWorker } from '@/platform/http/fetchInWorker';
import { fetchBytes } from '@/platform/http/fetchBytes';
import { disableNetworkIf } from '@/platform/http/offline';
import { NetworkService } from './NetworkService';

const request = { url: 'https://node.example', headers: {}, timeout: 1000 };
const send = jest.fn();

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  jest.spyOn(console, 'warn').mockReturnValue();
  send.mockReset().mockImplementation(async () => new Response('{}'));
  globalThis.fetch = send;
});

test('a phone that stays offline asks nobody, whoever in the app wants to', async () => {
  disableNetworkIf(Promise.resolve(true));
  const network = NetworkService.getInstance('algorand-mainnet');
  const questions = [
    () => fetchBytes(request),
    () => fetchInWorker(request),
    () => network.getSuggestedParams(),
    () => network.getAccountRekeyInfo('A'.repeat(58)),
  ];
  for (const ask of questions) await expect(ask()).rejects.toThrow();
  await network.checkNetworkHealth().catch(() => undefined);
  expect(send).not.toHaveBeenCalled();
});

test('before it is known whether it does, requests wait', async () => {
  let decide!: (isOffline: boolean) => void;
  disableNetworkIf(new Promise((resolve) => (decide = resolve)));
  const answer = fetchBytes(request);
  await new Promise(setImmediate);
  expect(send).not.toHaveBeenCalled();
  decide(false);
  expect(await answer).toMatchObject({ ok: true });
});
