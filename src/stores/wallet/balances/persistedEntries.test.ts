import { serialize } from 'node:v8';
import { crashingStores } from '~/tests/support/crashingStores';
import { generalStorage } from '@/platform/storage/generalStorage';
import { PersistedEntries } from './persistedEntries';

interface Entry {
  balance: { address: string; assets: { assetId: number; amount: bigint; name?: string }[] };
  lastUpdated: number;
}

const key = '@zun_wallet_balance_cache_v2';
const entry = (amount: bigint, assetCount = 1): Entry => ({
  balance: {
    address: 'A',
    assets: Array.from({ length: assetCount }, (_, assetId) => ({ assetId, amount })),
  },
  lastUpdated: 5,
});
const cache = () =>
  new PersistedEntries<Entry>(key, 'test cache', {
    entry: (stored) => stored as Entry,
    asset: (stored) => stored as Entry['balance']['assets'][0],
  });
const written = () => jest.advanceTimersByTimeAsync(1_000);

beforeEach(() => jest.useFakeTimers());
afterEach(async () => {
  await written(); // the next test must not wait for a timer of this one
  jest.restoreAllMocks();
  jest.useRealTimers();
});

test('the stored format is one object with an entry for each key, and big integers as strings', async () => {
  const stores = crashingStores();
  cache().put('a "quoted" key', entry(12345678901234567890n));
  await written();
  expect(JSON.parse(stores.app.get(key)!)).toEqual({
    'a "quoted" key': {
      lastUpdated: 5,
      balance: {
        address: 'A',
        assets: [{ assetId: 0, amount: { __bigint: '12345678901234567890' } }],
      },
    },
  });
});

test('names in any script do not make the engine keep two bytes for each character of the text', async () => {
  const stores = crashingStores();
  const read = async () => {
    const loading = cache().load();
    await written();
    return (await loading)('a');
  };
  const named = entry(1n, 100);
  named.balance.assets[5]!.name = '“Free \\u201C é 🎁”';
  cache().put('a', named);
  await written();
  const text = stores.app.get(key)!;
  expect(serialize(text).length).toBeLessThan(text.length * 1.5);
  expect(await read()).toEqual(named);

  const unescaped = JSON.stringify(JSON.parse(text)); // as earlier versions stored it
  expect(unescaped).toContain('é 🎁”');
  stores.app.set(key, unescaped);
  expect(await read()).toEqual(named);
});

test('fifty balances in quick succession cause few writes, and none is lost', async () => {
  crashingStores();
  const write = jest.spyOn(generalStorage, 'setItem');
  const balances = cache();
  for (let i = 0; i < 50; i += 1) {
    balances.put(`account ${i}`, entry(BigInt(i)));
    await jest.advanceTimersByTimeAsync(20);
  }
  await written();

  expect(write.mock.calls.length).toBeLessThanOrEqual(3);
  const read = await cache().load();
  for (let i = 0; i < 50; i += 1) expect(read(`account ${i}`)).toEqual(entry(BigInt(i)));
});

test('a balance can be read before it is written', async () => {
  crashingStores();
  const balances = cache();
  balances.put('a', entry(1n));
  expect((await balances.load())('a')).toEqual(entry(1n));
});

test('an asset with an amount of millions of digits is skipped, and does not delay the start', async () => {
  const stores = crashingStores();
  cache().put('a', entry(1n, 2));
  await written();
  const endless = `{"__bigint":"${'9'.repeat(5_000_000)}"}`;
  stores.app.set(key, stores.app.get(key)!.replace('{"__bigint":"1"}', endless));
  const loading = cache().load();
  await written(); // a long text is parsed in chunks, which wait for timers
  expect((await loading)('a')!.balance.assets).toEqual([{ assetId: 1, amount: 1n }]);
});

test('entries that were cleared, or deleted from the storage, do not return with the next write', async () => {
  const stores = crashingStores();
  const balances = cache();
  balances.put('old', entry(1n));
  await written();
  stores.app.clear();
  balances.put('cleared', entry(2n));
  await balances.clear();
  balances.put('a_1', entry(3n));
  balances.put('b_1', entry(3n));
  await written();
  await balances.remove((entryKey) => entryKey.startsWith('a_'));
  await written();

  expect(Object.keys(JSON.parse(stores.app.get(key)!))).toEqual(['b_1']);
});
