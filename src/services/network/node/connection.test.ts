import { endpoints } from '@/platform/environment';

test('requests to the node and the indexer go to their own ports', async () => {
  endpoints.zunAlgod = 'http://chain.example:4001';
  endpoints.zunIndexer = 'http://chain.example:8980';
  const fetch = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new Error('offline'));
  const { algod, indexer } = (await import('./connection')).openConnection('zun-mainnet');
  await expect(algod.status().do()).rejects.toThrow();
  await expect(indexer.makeHealthCheck().do()).rejects.toThrow();
  const ports = fetch.mock.calls.map(([url]) => new URL(String(url)).port);
  expect([...new Set(ports)]).toEqual(['4001', '8980']);
});
