import {
  type NativePrices,
  totalUsdValue,
  wholeTokens,
} from '@/services/network/balances/assetValues';
import type { NetworkId } from '@/services/network/networks';
import type {
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';
import type { AssetFilterSettings } from '@/stores/wallet/assetList/assetFilterStorage';
import type { AssetNetworkFilter } from '@/stores/wallet/types';

const filteredNetwork: Record<AssetNetworkFilter, NetworkId | undefined> = {
  all: undefined,
  zun: 'zun-mainnet',
  algorand: 'algorand-mainnet',
};

export function filterByNetwork(
  sources: readonly SourceBalance[],
  filter: AssetNetworkFilter,
): readonly SourceBalance[] {
  const networkId = filteredNetwork[filter];
  return networkId ? sources.filter((source) => source.networkId === networkId) : sources;
}

type Row = MultiNetworkAssetBalance;

/** Filters and sorts the assets. */
export function listedAssets(
  balance: MultiNetworkBalance | undefined,
  settings: AssetFilterSettings,
  filter: AssetNetworkFilter,
): Row[] {
  if (!balance) return [];
  const prices = balance.perNetworkPrices;
  const rows = balance.assets.filter((row) => isShown(row, settings, filter, prices));
  switch (settings.sortBy) {
    case 'name':
      return sortRows(rows, settings, sortableName, new Intl.Collator().compare);
    case 'balance':
      return sortRows(rows, settings, totalTokens, compareNumbers);
    case 'value':
      return sortRows(
        rows,
        settings,
        (row) => totalUsdValue(row.sourceBalances, prices),
        compareNumbers,
      );
  }
}

/** The thresholds apply to the total on all networks, even if only one is shown. */
function isShown(
  row: Row,
  { balanceThreshold, valueThreshold }: AssetFilterSettings,
  filter: AssetNetworkFilter,
  prices: NativePrices,
): boolean {
  if (filterByNetwork(row.sourceBalances, filter).length === 0) return false;
  if (balanceThreshold && totalTokens(row) < balanceThreshold) return false;
  return !valueThreshold || totalUsdValue(row.sourceBalances, prices) >= valueThreshold;
}

const totalTokens = ({ sourceBalances }: Row): number =>
  sourceBalances.reduce((sum, { balance }) => sum + wholeTokens(balance), 0);

const sortableName = ({ name, symbol, assetId }: Row): string =>
  (name || symbol || `Asset ${assetId}`).toLowerCase();

const compareNumbers = (a: number, b: number): number => a - b;

/** Computes the sort key once for each row, as that is slow. Equal rows keep their order. */
function sortRows<Key>(
  rows: Row[],
  { sortOrder, nativeTokensFirst }: AssetFilterSettings,
  keyOf: (row: Row) => Key,
  compare: (a: Key, b: Key) => number,
): Row[] {
  const direction = sortOrder === 'asc' ? 1 : -1;
  return rows
    .map((row) => ({ row, rank: nativeTokensFirst && isNative(row) ? 0 : 1, key: keyOf(row) }))
    .sort((a, b) => a.rank - b.rank || direction * compare(a.key, b.key))
    .map(({ row }) => row);
}

/** Also true for a row that combines a coin with its twin on the other network. */
const isNative = ({ assetId, sourceBalances }: Row): boolean =>
  assetId === 0 || sourceBalances.some(({ balance }) => balance.assetId === 0);
