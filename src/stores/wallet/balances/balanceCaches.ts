import { NetworkId } from '@/services/network/networks';
import type {
  AccountBalance,
  AssetBalance,
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';
import { PersistedEntries } from './persistedEntries';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';
import { parseBaseUnits } from '@/utils/numbers/parseBaseUnits';

interface CacheEntry<Balance> {
  balance: Balance;
  /** When the request for the balance was sent, in ms since the epoch. */
  lastUpdated: number;
}

export type MultiNetworkBalanceCacheEntry = CacheEntry<MultiNetworkBalance>;
export interface BalanceCacheEntry extends CacheEntry<AccountBalance> {
  networkId: NetworkId;
}

export const singleNetworkBalances = new PersistedEntries<BalanceCacheEntry>(
  '@zun_wallet_balance_cache_v2',
  'balance cache',
  {
    asset: assetBalance,
    entry(stored) {
      const { balance, lastUpdated, networkId } = fields<BalanceCacheEntry>(stored);
      return {
        balance: accountBalance(balance),
        lastUpdated: pastTime(lastUpdated),
        networkId: network(networkId),
      };
    },
  },
);

export const multiNetworkBalances = new PersistedEntries<MultiNetworkBalanceCacheEntry>(
  '@zun_wallet_multi_network_balance_cache',
  'multi-network balance cache',
  {
    asset: mergedAsset,
    entry(stored) {
      const { balance, lastUpdated } = fields<MultiNetworkBalanceCacheEntry>(stored);
      return { balance: multiNetworkBalance(balance), lastUpdated: pastTime(lastUpdated) };
    },
  },
);

export const getSingleNetworkCacheKey = (accountId: string, networkId: NetworkId) =>
  `${accountId}_single_${networkId}`;
export const getMultiNetworkCacheKey = (accountId: string) => `${accountId}_multi`;

// The following functions validate and complete stored values, which may be damaged or come from an earlier version.

class DamagedValue extends Error {}

function fields<T>(value: unknown): Partial<T> {
  if (typeof value !== 'object' || value === null) throw new DamagedValue();
  return value;
}

function network(value: unknown): NetworkId {
  const known = Object.values(NetworkId).find((id) => id === value);
  if (!known) throw new DamagedValue();
  return known;
}

/** With a time in the future, the balance would not be loaded again. */
function pastTime(value: unknown): number {
  return typeof value === 'number' && value <= Date.now() ? value : 0;
}

function keepReadable<T>(values: unknown, read: (value: unknown) => T): T[] {
  if (!Array.isArray(values)) throw new DamagedValue();
  return values.flatMap((value) => {
    try {
      return [read(value)];
    } catch {
      return [];
    }
  });
}

const texts = ['name', 'unitName', 'symbol', 'imageUrl', 'usdValue'] as const;

function assetBalance(value: unknown): AssetBalance {
  const row = fields<AssetBalance>(value);
  if (!Number.isSafeInteger(row.assetId) || !isValidDecimals(row.decimals)) {
    throw new DamagedValue();
  }
  row.amount = parseBaseUnits(row.amount);
  row.minBalance &&= parseBaseUnits(row.minBalance);
  row.assetType ??= 'asa';
  for (const name of texts) {
    if (row[name] !== undefined && typeof row[name] !== 'string') row[name] = undefined;
  }
  return row as AssetBalance;
}

function accountBalance(value: unknown): AccountBalance {
  const balance = fields<AccountBalance>(value);
  balance.amount = parseBaseUnits(balance.amount);
  balance.minBalance = parseBaseUnits(balance.minBalance ?? 0n);
  balance.rekeyInfo ??= { isRekeyed: false };
  return balance as AccountBalance;
}

function sourceBalance(value: unknown): SourceBalance {
  const { networkId, balance } = fields<SourceBalance>(value);
  return { networkId: network(networkId), balance: assetBalance(balance) };
}

function mergedAsset(value: unknown): MultiNetworkAssetBalance {
  const row = assetBalance(value) as MultiNetworkAssetBalance;
  row.sourceBalances = keepReadable(row.sourceBalances, sourceBalance);
  return row;
}

function multiNetworkBalance(value: unknown): MultiNetworkBalance {
  const balance = fields<MultiNetworkBalance>(value);
  const amounts = Object.entries(balance.perNetworkAmounts ?? {});
  balance.sourceNetworks = keepReadable(balance.sourceNetworks, network);
  balance.perNetworkAmounts = Object.fromEntries(
    amounts.map(([id, amount]) => [id, parseBaseUnits(amount)]),
  );
  balance.perNetworkPrices ??= {};
  return balance as MultiNetworkBalance;
}
