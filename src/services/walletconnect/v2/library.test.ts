import { ClientStorage } from './ClientStorage';
import { startProvider } from './library';

jest.mock('@/platform/storage/storeEngine', () =>
  jest.requireActual('~/tests/support/memoryStores'),
);

beforeEach(() => void jest.spyOn(console, 'warn').mockReturnValue());

async function startCore() {
  const { core } = (await startProvider(new ClientStorage())).client;
  core.heartbeat.stop();
  return core;
}

test('the relay can refuse a connection that was already replaced', async () => {
  const { relayer } = await startCore();
  const { createProvider } = relayer as never as { createProvider(): Promise<void> };
  await createProvider.call(relayer);
  const replaced = relayer.provider as never as { onClose(event: { code: number }): void };
  await createProvider.call(relayer);
  replaced.onClose({ code: 3000 }); // throws if nothing listens for the error
});

test('only messages that are encrypted with the key of the dApp are accepted, as the relay could forge others', async () => {
  const { crypto } = await startCore();
  const topic = await crypto.setSymKey('ab'.repeat(32));
  const ping = { id: 1, jsonrpc: '2.0', method: 'wc_sessionPing', params: {} };
  expect(await crypto.decode(topic, await crypto.encode(topic, ping))).toEqual(ping);
  const forged = await crypto.encode(topic, ping, { type: 2 });
  for (const text of [forged, [forged]])
    await expect(crypto.decode(topic, text as string)).rejects.toThrow('Invalid message');
});
