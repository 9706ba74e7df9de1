import type { MultiNetworkAssetBalance } from '@/services/network/types';
import { rowLabel, rowTexts } from './rowTexts';

const twins: MultiNetworkAssetBalance = {
  assetId: 7,
  assetType: 'asa',
  amount: 1_000_000n,
  decimals: 6,
  name: 'Twin Token',
  symbol: 'TWIN',
  isMapped: true,
  mappingId: 'twin',
  primaryNetwork: 'zun-mainnet',
  sourceBalances: [
    {
      networkId: 'zun-mainnet',
      balance: { assetId: 7, assetType: 'asa', amount: 1_000_000n, decimals: 6, usdValue: '0.5' },
    },
    {
      networkId: 'algorand-mainnet',
      balance: { assetId: 8, assetType: 'asa', amount: 5n, decimals: 0, usdValue: '0.5' },
    },
  ],
};

test.each([
  ['all', 'Twin Token, 6 TWIN, $3.00, Zun and Algorand'],
  ['zun', 'Twin Token, 1 TWIN, $0.50, Zun'],
  ['algorand', 'Twin Token, 5 TWIN, $2.50, Algorand'],
] as const)('adds up the amounts on the shown networks: %s', (filter, label) => {
  expect(rowLabel(rowTexts(twins, {}, filter))).toBe(label);
});

test('if only a part has a price, the value is shown as a minimum', () => {
  const [zun, algorand] = twins.sourceBalances;
  const unpriced = { ...algorand!, balance: { ...algorand!.balance, usdValue: undefined } };
  const asset = { ...twins, sourceBalances: [zun!, unpriced] };
  expect(rowTexts(asset, {}, 'all').value).toBe('> $0.50');
  expect(rowLabel(rowTexts(asset, {}, 'all'))).toContain(', more than $0.50, ');
  expect(rowTexts(asset, {}, 'zun').value).toBe('$0.50');
  expect(rowTexts({ ...asset, sourceBalances: [unpriced] }, {}, 'all').value).toBe('--');
});

test.each([
  ['an unknown amount is not shown as zero', [1_000_000n], '--'],
  ['nothing of a deleted asset is shown as zero', [0n], '0'],
  ['an unknown amount is not shown as zero beside a deleted twin', [0n, 5n], '--'],
])('%s', (_, amounts, amount) => {
  const unreadable = {
    ...twins,
    name: undefined,
    symbol: undefined,
    sourceBalances: twins.sourceBalances.slice(0, amounts.length).map((source, i) => ({
      ...source,
      balance: { ...source.balance, amount: amounts[i]!, decimals: 0, decimalsUnknown: true },
    })) as typeof twins.sourceBalances,
  };
  expect(rowTexts(unreadable, {}, 'all')).toMatchObject({
    name: 'Asset 7',
    symbol: '7',
    amount,
    value: '--',
  });
});
