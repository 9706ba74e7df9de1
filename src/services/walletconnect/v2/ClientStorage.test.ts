import { generalStorage } from '@/platform/storage/generalStorage';
import { ClientStorage } from './ClientStorage';

jest.mock('@/platform/storage/storeEngine', () =>
  jest.requireActual('~/tests/support/memoryStores'),
);

test('of many simultaneous changes only the latest is written, and each call waits until then', async () => {
  const write = jest.spyOn(generalStorage, 'setItem');
  const storage = new ClientStorage();
  const requests: object[] = [];
  const changes = Array.from({ length: 600 }, (_, id) => {
    requests.push({ id, params: 'x'.repeat(65_000) });
    return storage.setItem('wc@2:client:0.3//request', [...requests]);
  });
  await changes[0];
  expect(await storage.getItem('wc@2:client:0.3//request')).toHaveLength(600);
  await Promise.all(changes);
  expect(write).toHaveBeenCalledTimes(1);
});

test('only the hashes of received messages are stored', async () => {
  const storage = new ClientStorage();
  const name = 'wc@2:core:0.3//messages';
  await storage.setItem(name, { topic: { hash: 'x'.repeat(65_000) } });
  expect(await storage.getItem(name)).toEqual({ topic: { hash: '' } });
});

test('of the requests of the last month only the methods of those without an answer are stored', async () => {
  const storage = new ClientStorage();
  const name = 'wc@2:core:0.3//history';
  const request = { method: 'wc_x', params: ['x'.repeat(65_000)] };
  await storage.setItem(name, [
    { id: 1, request, response: { result: true } },
    { id: 2, request },
  ]);
  expect(await storage.getItem(name)).toEqual([
    { id: 2, request: { method: 'wc_x', params: null } },
  ]);
});

test('an expiry that is no number, which earlier versions of the app have stored, is over', async () => {
  const storage = new ClientStorage();
  const name = 'wc@2:core:0.3//expirer';
  await storage.setItem(name, [{ expiry: { toString: 0 } }, { expiry: 2e9 }]);
  expect(await storage.getItem(name)).toEqual([{ expiry: 0 }, { expiry: 2e9 }]);
});
