import type {
  AssetBalance,
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';
import {
  type AssetFilterSettings,
  DEFAULT_ASSET_FILTER_SETTINGS,
} from '@/stores/wallet/assetList/assetFilterStorage';
import type { AssetNetworkFilter } from '@/stores/wallet/types';
import { listedAssets } from './listedAssets';

const zun = (balance: Partial<AssetBalance>) => source('zun-mainnet', balance);
const algorand = (balance: Partial<AssetBalance>) => source('algorand-mainnet', balance);

const source = (
  networkId: SourceBalance['networkId'],
  balance: Partial<AssetBalance>,
): SourceBalance => ({
  networkId,
  balance: { assetId: 1, assetType: 'asa', amount: 0n, decimals: 6, ...balance },
});

const row = (name: string, ...sourceBalances: SourceBalance[]): MultiNetworkAssetBalance => ({
  ...sourceBalances[0]!.balance,
  name,
  sourceBalances,
  isMapped: sourceBalances.length > 1,
  primaryNetwork: sourceBalances[0]!.networkId,
});

const balance: MultiNetworkBalance = {
  address: '',
  sourceNetworks: ['zun-mainnet', 'algorand-mainnet'],
  perNetworkAmounts: {},
  perNetworkPrices: { 'zun-mainnet': 0.5, 'algorand-mainnet': 0.2 },
  timestamp: 0,
  assets: [
    // 1 token with decimals and 5 without, each worth 2 dollars
    row(
      'Twins',
      zun({ amount: 1_000_000n, usdValue: '2' }),
      algorand({ assetId: 2, amount: 5n, decimals: 0, usdValue: '2' }),
    ),
    row('almost one', algorand({ assetId: 3, amount: 999_999n, usdValue: '3' })),
    row('Unpriced', zun({ assetId: 4, amount: 10_000_000n })),
    // The coin is the second source, after its twin on the Zun network
    row('ALGO', zun({ assetId: 5 }), algorand({ assetId: 0, amount: 1_000_000n })),
    row('ZUN', zun({ assetId: 0, amount: 2_000_000n })),
    row('unpriced', algorand({ assetId: 6, amount: 10_000_000n })),
    row('Undivided', zun({ assetId: 7, amount: 9_000_000n, decimalsUnknown: true, decimals: 0 })),
  ],
};

const names = (settings: Partial<AssetFilterSettings>, filter: AssetNetworkFilter = 'all') =>
  listedAssets(balance, { ...DEFAULT_ASSET_FILTER_SETTINGS, ...settings }, filter).map(
    ({ name }) => name,
  );

test.each<[string, Partial<AssetFilterSettings>, string]>([
  ['the most valuable first', {}, 'ZUN ALGO Twins almost-one Unpriced unpriced Undivided'],
  [
    'coins first, also in ascending order',
    { sortOrder: 'asc' },
    'ALGO ZUN Unpriced unpriced Undivided almost-one Twins',
  ],
  [
    'coins among the others',
    { nativeTokensFirst: false },
    'Twins almost-one ZUN ALGO Unpriced unpriced Undivided',
  ],
  [
    'by name, ignoring case, and equal names in their original order',
    { sortBy: 'name', sortOrder: 'asc', nativeTokensFirst: false },
    'ALGO almost-one Twins Undivided Unpriced unpriced ZUN',
  ],
  [
    'by whole tokens',
    { sortBy: 'balance' },
    'ZUN ALGO Unpriced unpriced Twins almost-one Undivided',
  ],
  ['nothing below one token', { balanceThreshold: 1 }, 'ZUN ALGO Twins Unpriced unpriced'],
  ['nothing below a dollar', { valueThreshold: 1 }, 'ZUN Twins almost-one'],
  [
    'thresholds of zero or less hide nothing',
    { balanceThreshold: 0, valueThreshold: -1 },
    'ZUN ALGO Twins almost-one Unpriced unpriced Undivided',
  ],
])('%s', (_, settings, expected) => {
  const shown = names(settings).map((name) => name!.replace(' ', '-'));
  expect(shown.join(' ')).toBe(expected);
});

test('a network filter keeps assets that are on the network, and thresholds still apply to both networks', () => {
  expect(names({}, 'zun')).toEqual(['ZUN', 'ALGO', 'Twins', 'Unpriced', 'Undivided']);
  expect(names({ balanceThreshold: 6 }, 'zun')).toEqual(['Twins', 'Unpriced']);
  expect(names({}, 'algorand')).toEqual(['ALGO', 'Twins', 'almost one', 'unpriced']);
});

test('no balance, no rows', () => {
  expect(listedAssets(undefined, DEFAULT_ASSET_FILTER_SETTINGS, 'all')).toEqual([]);
});
