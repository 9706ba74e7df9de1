import { crashingStores } from '~/tests/support/crashingStores';
import { ledgerDeviceStorage as storage } from './LedgerDeviceStorage';

const KEY = 'zun_wallet_ledger_devices_v1';
const lastSeen = '2026-01-01T00:00:00.000Z';
const device = (id: string) => ({ id, name: 'Nano', type: 'ble' as const, lastSeen });

let stores: ReturnType<typeof crashingStores>;
beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  stores = crashingStores();
});
afterEach(() => jest.restoreAllMocks());

const stored = () => JSON.parse(stores.app.get(KEY)!);

test('invalid entries are skipped, and removed by the next write', async () => {
  const damaged = [{ productId: null }, { name: '' }, { lastSeen: 'soon' }, { type: 'nfc' }];
  const entries = [device('a'), ...damaged.map((damage) => ({ ...device('x'), ...damage })), 7];
  stores.app.set(KEY, JSON.stringify([...entries, device('b')]));
  expect(await storage.loadDevices()).toEqual([device('a'), device('b')]);
  await storage.saveDevice({ ...device('a'), name: 'New', connected: true, rssi: -40 });
  expect(stored()).toEqual([{ ...device('a'), name: 'New' }, device('b')]);
});

test('concurrent changes are all stored', async () => {
  const save = (id: string) => storage.saveDevice({ ...device(id), connected: false });
  await Promise.all([save('a'), save('b'), storage.updateLastConnected('a')]);
  expect(stored()).toEqual([
    { ...device('a'), lastConnected: expect.stringMatching(/Z$/) },
    device('b'),
  ]);
  await storage.updateLastConnected('unknown');
  expect(stored()).toHaveLength(2);
});

test('a damaged list is replaced, but an unreadable one is not', async () => {
  stores.app.set(KEY, '{');
  expect(await storage.loadDevices()).toEqual([]);
  await storage.saveDevice({ ...device('a'), connected: false });
  expect(stored()).toEqual([device('a')]);

  stores.makeUnreadable((key) => key === KEY);
  expect(await storage.loadDevices()).toEqual([]);
  await storage.saveDevice({ ...device('b'), connected: false });
  expect(stored()).toEqual([device('a')]);
});
