/*
 * Defines the two persistent balance caches and checks what is read back from them. Each cache has
 * a function that rebuilds an entry from an unknown stored value, using the small readers further
 * down. These throw `DamagedValue` for what they can't accept. Inside a list, `readable` catches
 * that and drops the row; elsewhere it passes up and the whole entry fails.
 */
import { NetworkId } from '../../services/network/networks';
import type {
  AccountBalance,
  AssetBalance,
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '../../services/network/types';
import { PersistedEntries } from './persistedEntries';

interface CacheEntry<Balance> {
  balance: Balance;
  /** When the load of the balance began, in ms since the epoch. */
  lastUpdated: number;
}

export type MultiNetworkBalanceCacheEntry = CacheEntry<MultiNetworkBalance>;
export interface BalanceCacheEntry extends CacheEntry<AccountBalance> {
  /** The network that answered. */
  networkId: NetworkId;
}

export const singleNetworkBalances = new PersistedEntries<BalanceCacheEntry>(
  '@zun_wallet_balance_cache_v2',
  'balance cache',
  (stored) => {
    const { balance, lastUpdated, networkId } = fields(stored);
    return {
      balance: accountBalance(balance),
      lastUpdated: pastTime(lastUpdated),
      networkId: network(networkId),
    };
  },
);

export const multiNetworkBalances = new PersistedEntries<MultiNetworkBalanceCacheEntry>(
  '@zun_wallet_multi_network_balance_cache',
  'multi-network balance cache',
  (stored) => {
    const { balance, lastUpdated } = fields(stored);
    return { balance: multiNetworkBalance(balance), lastUpdated: pastTime(lastUpdated) };
  },
);

/**
 * Account `a1` on network `n` gets `a1_single_n`. Entries of an account are removed by the prefix
 * `a1_single_`, so a change of this form must be made there too.
 */
export const getSingleNetworkCacheKey = (accountId: string, networkId: NetworkId) =>
  `${accountId}_single_${networkId}`;
export const getMultiNetworkCacheKey = (accountId: string) => `${accountId}_multi`;

// What follows reads stored values that an earlier version or a broken write may have left. A row
// that can't be read is left out; a balance that can't be read counts as unknown.

class DamagedValue extends Error {}

function fields(value: unknown): Record<string, unknown> {
  // Null needs its own check, because its `typeof` is also `object`.
  if (typeof value !== 'object' || value === null) throw new DamagedValue();
  return value as Record<string, unknown>;
}

/**
 * Accepts a bigint, a whole number or a text of digits: `12` and `'12'` both give 12n. A fraction,
 * a text such as `'-3'` or a missing value throws.
 */
function integer(value: unknown): bigint {
  if (typeof value === 'bigint') return value;
  if (Number.isInteger(value) || /^\d+$/.test(String(value))) return BigInt(value as string);
  throw new DamagedValue();
}

function network(value: unknown): NetworkId {
  // Compares with the known ids, so an entry for a network that no longer exists counts as
  // damaged.
  const known = Object.values(NetworkId).find((id) => id === value);
  if (!known) throw new DamagedValue();
  return known;
}

/** A time in the future would keep the balance from ever being loaded again. */
function pastTime(value: unknown): number {
  // Anything unusable, including NaN, becomes 0. The balance is kept but looks as old as possible.
  return typeof value === 'number' && value <= Date.now() ? value : 0;
}

function readable<T>(values: unknown, read: (value: unknown) => T): T[] {
  // A missing list isn't taken for an empty one; otherwise a damaged balance would look like an
  // account without assets.
  if (!Array.isArray(values)) throw new DamagedValue();
  // `flatMap` joins the small arrays: a readable row adds one element, a damaged one none. Of
  // three rows with a damaged second, the first and third remain in order.
  return values.flatMap((value) => {
    try {
      return [read(value)];
    } catch {
      return [];
    }
  });
}

/**
 * Fields a row can do without. If one isn't text, just that field is dropped.
 */
const texts = ['name', 'unitName', 'symbol', 'imageUrl', 'usdValue'] as const;

function assetBalance(value: unknown): AssetBalance {
  const row = fields(value) as Partial<AssetBalance>;
  const { assetId, decimals } = row;
  // Both are required as numbers; a text such as `'5'` fails here and costs the row.
  if (!Number.isSafeInteger(assetId) || !Number.isSafeInteger(decimals)) throw new DamagedValue();
  // The order matters: a stored `assetType` replaces the default `asa`, and the converted amount
  // replaces the stored one.
  const read = { assetType: 'asa', ...row, amount: integer(row.amount) } as AssetBalance;
  for (const name of texts) if (typeof read[name] !== 'string') delete read[name];
  return read;
}

function accountBalance(value: unknown): AccountBalance {
  const stored = fields(value) as Partial<AccountBalance>;
  // The amount and the asset list are required, while a missing `minBalance` or `rekeyInfo` gets a
  // default. The spread comes first so that the checked values replace the stored ones.
  return {
    ...(stored as AccountBalance),
    amount: integer(stored.amount),
    minBalance: integer(stored.minBalance ?? 0n),
    assets: readable(stored.assets, assetBalance),
    rekeyInfo: stored.rekeyInfo ?? { isRekeyed: false },
  };
}

function sourceBalance(value: unknown): SourceBalance {
  const { networkId, balance } = fields(value);
  // An unknown network or a damaged balance throws, which makes `readable` leave out this one
  // source and keep the asset's others.
  return { networkId: network(networkId), balance: assetBalance(balance) };
}

function multiNetworkBalance(value: unknown): MultiNetworkBalance {
  const stored = fields(value) as Partial<MultiNetworkBalance>;
  // Missing amounts count as none. A damaged amount isn't skipped like a row: `integer` throws
  // below and the whole balance fails.
  const amounts = Object.entries(stored.perNetworkAmounts ?? {});
  // An asset without a list of sources is left out, but a missing `assets` or `sourceNetworks`
  // makes the whole balance unreadable. Amounts become bigints again, so `{ n: '5' }` gives `{ n:
  // 5n }`.
  return {
    ...(stored as MultiNetworkBalance),
    assets: readable(stored.assets, (row): MultiNetworkAssetBalance => ({
      ...(row as MultiNetworkAssetBalance),
      ...assetBalance(row),
      sourceBalances: readable(fields(row).sourceBalances, sourceBalance),
    })),
    sourceNetworks: readable(stored.sourceNetworks, network),
    perNetworkAmounts: Object.fromEntries(amounts.map(([id, amount]) => [id, integer(amount)])),
    perNetworkPrices: stored.perNetworkPrices ?? {},
  };
}
