import type { AssetBalance, MultiNetworkBalance } from '@/services/network/types';
import { receivedAmountText } from './receivedAmountText';

const [ZUN, ALGORAND] = ['zun-mainnet', 'algorand-mainnet'] as const;
const source = (networkId: typeof ZUN | typeof ALGORAND, balance: Partial<AssetBalance>) => ({
  networkId,
  balance: { decimals: 6, ...balance },
});
const algo = source(ALGORAND, { assetId: 0, amount: 5_500_000n, symbol: 'ALGO' });
const bridged = source(ZUN, { assetId: 302189, amount: 1_000_000n, symbol: 'aALGO' });
const zun = source(ZUN, { assetId: 0, amount: 1_053_000_000n, symbol: 'ZUN' });
const balance = {
  sourceNetworks: [ZUN, ALGORAND],
  assets: [
    { symbol: 'ZUN', sourceBalances: [zun] },
    { symbol: 'ALGO', sourceBalances: [bridged, algo] },
  ],
} as unknown as MultiNetworkBalance;

test.each([
  ['a coin', { assetId: 0, networkId: ALGORAND }, balance, '5.50 ALGO'],
  ['a twin', { assetId: 302189, networkId: ZUN }, balance, '1 aALGO'],
  ['all twins', { assetId: 302189, networkId: ZUN, withTwins: true }, balance, '6.50 ALGO'],
  ['an asset that is not held', { assetId: 7, networkId: ZUN }, balance, '0 “1 Gold”'],
  ['an unknown balance', { assetId: 7, networkId: ZUN }, undefined, '-- “1 Gold”'],
])('the balance of %s', (_case, asset, of, text) => {
  expect(receivedAmountText(of, asset, '1 Gold')).toBe(text);
});
