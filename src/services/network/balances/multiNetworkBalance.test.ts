import { person } from '~/devnet/people';
import { people } from '~/devnet/seed/inhabitants';
import type { FaultKind } from '~/devnet/http/faults';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { MultiNetworkBalance } from '@/services/network/types';

const { injectFault } = networkOnDevnet();

async function load(lastKnown?: MultiNetworkBalance, { address } = people.alice) {
  const { MultiNetworkBalanceService } = await import('./multiNetworkBalance');
  const balance = await MultiNetworkBalanceService.getAggregatedBalance(
    address,
    undefined,
    lastKnown,
  );
  return { ...balance, timestamp: 0 };
}

test('keeps the last known balance of a network that does not respond', async () => {
  const before = await load();
  expect(before.sourceNetworks).toEqual(['zun-mainnet', 'algorand-mainnet']);

  await injectFault({ path: '/algorand/algod/*', kind: 'dropped' });
  expect(await load(before)).toEqual({ ...before, sourceNetworks: ['zun-mainnet'] });
  expect(Object.keys((await load()).perNetworkAmounts)).toEqual(['zun-mainnet']);
});

test('fails when no network responds, even with a last known balance', async () => {
  const before = await load();
  await injectFault({ path: '/*/algod/*', kind: 'dropped' });
  await expect(load(before)).rejects.toThrow('Failed to fetch balances from any network');
});

const outage = { kind: 'status', status: 404 } as const;
const altered = (fields: object) => ({ kind: 'altered', fields: { ...fields } }) as const;

test.each<[string, string, FaultKind]>([
  ['lacksTokens', '/lodan/*', outage],
  ['lacksPrices', '/prices/*', outage],
  ['lacksPrices', '/prices/*', altered({ weightedAveragePrice: 0, price: 0 })],
  ['lacksPrices', '/prices/zun/*', altered({ weightedAveragePrice: 0 })],
  ['lacksPrices', '/prices/algorand/*', altered({ asset_id: 7 })],
])(
  'sets %s and keeps the last known values when a service fails: %s %j',
  async (gap, path, kind) => {
    const before = await load();
    await injectFault({ path, ...kind });
    jest.resetModules(); // as after a restart, without cached prices
    const during = await load(before);
    expect(during).toEqual({ ...before, [gap]: true });
    expect(await load(during)).toEqual(during);
    expect((await load()).assets).not.toEqual(before.assets);
  },
);

test('keeps no missing token when the list of tokens never ends, as it may have been sold long ago', async () => {
  const before = await load();
  const token = before.assets.find(({ assetType }) => assetType === 'arc200')!;
  const sold = { ...token.sourceBalances[0]!.balance, assetId: 7, contractId: 7 };
  const source = { networkId: 'zun-mainnet', balance: sold } as const;
  const assets = [...before.assets, { ...token, ...sold, sourceBalances: [source] }];
  await injectFault({ path: '/lodan/account/assets', ...altered({ 'next-token': '0' }) });
  const during = await load({ ...before, assets });
  const isCut = { lacksTokens: true, hasMoreTokens: true, incompleteNetworks: ['zun-mainnet'] };
  expect(during).toEqual({ ...before, ...isCut });
});

test("is incomplete if only the prices of another account's assets are known", async () => {
  jest.resetModules();
  await load(undefined, person('a newcomer'));
  await injectFault({ path: '/prices/*', ...outage });
  const during = await load();
  expect(during.perNetworkPrices['algorand-mainnet']).toBeGreaterThan(0);
  expect(during.incompleteNetworks).toEqual(['algorand-mainnet']);
  expect((await load(during)).incompleteNetworks).toEqual(['algorand-mainnet']);
});

test('reports partial balances while services are slow, and marks what is missing', async () => {
  const { MultiNetworkBalanceService } = await import('./multiNetworkBalance');
  const { knownUsdValues } = await import('./assetValues');
  await injectFault({ path: '/lodan/*', kind: 'slow', ms: 4_000 });
  await injectFault({ path: '/algorand/algod/v2/accounts/*', kind: 'slow', ms: 4_000 });
  const parts: MultiNetworkBalance[] = [];
  const whole = await MultiNetworkBalanceService.getAggregatedBalance(
    people.alice.address,
    undefined,
    undefined,
    { onPartialBalance: async (part) => void parts.push(part) },
  );
  expect(parts[0]).toMatchObject({
    sourceNetworks: ['zun-mainnet'],
    perNetworkAmounts: { 'zun-mainnet': whole.perNetworkAmounts['zun-mainnet'] },
    incompleteNetworks: ['zun-mainnet'],
  });
  expect(knownUsdValues(parts[0]!)).toMatchObject({
    total: expect.any(Number),
    isIncomplete: true,
  });
  expect(whole).not.toHaveProperty('incompleteNetworks');
  expect(knownUsdValues(whole)).toMatchObject({ isIncomplete: false });
});
