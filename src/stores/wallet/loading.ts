import { seedAssetParameters } from '@/services/network/node/assetParameters';
import type { NetworkId } from '@/services/network/networks';
import type { AccountBalance, AssetBalance } from '@/services/network/types';
import { processInChunks } from '@/utils/async/processInChunks';
import { reuseUnchanged } from '@/utils/reuseUnchanged';
import type { AccountState } from './types';

/** In ms. Newer balances are not reloaded. */
export const FRESH_TIME = 30_000;

/** False for a time in the future, which comes from a wrong clock. */
export function isFresh(lastUpdated: number, limit = FRESH_TIME): boolean {
  const age = Date.now() - lastUpdated;
  return age >= 0 && age <= limit;
}

/** Whether a later request has already been answered, so that this response must be ignored. */
export function isOutdated(startedAt: number, lastUpdated: number): boolean {
  return startedAt < lastUpdated && lastUpdated <= Date.now();
}

/** The changed state for a balance that was requested at `startedAt`. Empty if a later request has been answered. */
export const unlessOutdated = (
  balance: AccountBalance,
  startedAt: number,
  current: AccountState,
): Partial<AccountState> =>
  isOutdated(startedAt, current.balanceLastUpdated)
    ? {}
    : {
        balance: reuseUnchanged(current.balance, balance),
        balanceLastUpdated: startedAt,
        balanceError: null,
      };

/** Returns the new balance. Unchanged assets keep their identity, so that their rows don't render again. */
export async function mergeBalance<Balance extends { assets: Row[] }>(
  current: Balance | undefined,
  balance: Balance,
): Promise<Balance> {
  if (!current) return balance;
  const currentRows = new Map<string, Row>();
  await processInChunks(current.assets, (row) => currentRows.set(assetKey(row), row));
  const assets = await processInChunks(balance.assets, (row) =>
    reuseUnchanged(currentRows.get(assetKey(row)), row),
  );
  const merged = reuseUnchanged(current, { ...balance, assets: current.assets });
  const isSame =
    assets.length === current.assets.length &&
    assets.every((row, index) => row === current.assets[index]);
  return isSame ? merged : { ...merged, assets };
}

type Row = AssetBalance & { primaryNetwork?: NetworkId };

const assetKey = ({ primaryNetwork, assetType, assetId }: Row) =>
  `${primaryNetwork}/${assetType}/${assetId}`;

/** Fills the cache of asset parameters from the last known balances, which saves a request for each asset. */
export function seedAssetCache(state: AccountState): void {
  for (const { sourceBalances } of state.multiNetworkBalance?.assets ?? []) {
    for (const source of sourceBalances) seedAssetParameters(source.networkId, source.balance);
  }
}
