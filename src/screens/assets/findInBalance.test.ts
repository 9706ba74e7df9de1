import type { NetworkId } from '@/services/network/networks';
import type { MultiNetworkBalance } from '@/services/network/types';
import { findSourceBalance, findRow } from './findInBalance';

const source = (networkId: NetworkId, assetId: number) => ({
  networkId,
  balance: { assetId, amount: 1n, decimals: 0, assetType: 'asa' as const },
});
const row = (sources: ReturnType<typeof source>[], mappingId?: string) => ({
  ...sources[0]!.balance,
  sourceBalances: sources,
  primaryNetwork: sources[0]!.networkId,
  isMapped: !!mappingId,
  mappingId,
});
const coin = row([source('zun-mainnet', 0)]);
const otherCoin = row([source('algorand-mainnet', 0)]);
const twins = row([source('zun-mainnet', 5), source('algorand-mainnet', 6)], 'family');
const sameId = row([source('algorand-mainnet', 5)]);
const balance = { assets: [coin, otherCoin, twins, sameId] } as unknown as MultiNetworkBalance;

test.each([
  ['the coin of one network', { assetId: 0, networkId: 'zun-mainnet' as const }, coin],
  ['the coin of the other', { assetId: 0, networkId: 'algorand-mainnet' as const }, otherCoin],
  ['a family, whichever twin is named', { assetId: 7, mappingId: 'family' }, twins],
  [
    'a token that has the id of another',
    { assetId: 5, networkId: 'algorand-mainnet' as const },
    sameId,
  ],
  ['nothing the account has', { assetId: 6, networkId: 'zun-mainnet' as const }, undefined],
])('a route can refer to %s', (_, params, expected) => {
  expect(findRow(balance, params)).toBe(expected);
});

test('a holding is found by network and id', () => {
  expect(findSourceBalance(balance, 5, 'zun-mainnet')).toBe(twins.sourceBalances[0]);
  expect(findSourceBalance(balance, 5, 'algorand-mainnet')).toBe(sameId.sourceBalances[0]);
  expect(findSourceBalance(balance, 6, 'zun-mainnet')).toBeUndefined();
});
