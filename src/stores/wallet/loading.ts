import { seedAssetParameters } from '@/services/network/node/assetParameters';
import type { NetworkId } from '@/services/network/networks';
import type { AccountBalance, AssetBalance } from '@/services/network/types';
import { processInChunks } from '@/utils/async/processInChunks';
import { reuseUnchanged } from '@/utils/reuseUnchanged';
import type { AccountState } from './types';

/** In ms: what is younger is not asked for again. */
export const freshFor = 30_000;

/** A time in the future comes from a clock that was wrong. */
export function isFresh(lastUpdated: number, limit = freshFor): boolean {
  const age = Date.now() - lastUpdated;
  return age >= 0 && age <= limit;
}

/** The answer to an earlier question must not replace that to a later one. */
export function isOvertaken(startedAt: number, lastUpdated: number): boolean {
  return startedAt < lastUpdated && lastUpdated <= Date.now();
}

/** The account's balance on the current network, from the answer to a question of that time. */
export const unlessOvertaken = (
  balance: AccountBalance,
  startedAt: number,
  held: AccountState,
): Partial<AccountState> =>
  isOvertaken(startedAt, held.balanceLastUpdated)
    ? {}
    : { balance, balanceLastUpdated: startedAt, balanceError: null };

/** The new balance; its assets that did not change keep their identity, and with it their rows. */
export async function mergeBalance<Balance extends { assets: Row[] }>(
  held: Balance | undefined,
  balance: Balance,
): Promise<Balance> {
  if (!held) return balance;
  const known = new Map<string, Row>();
  await processInChunks(held.assets, (row) => known.set(assetKey(row), row));
  const assets = await processInChunks(balance.assets, (row) =>
    reuseUnchanged(known.get(assetKey(row)), row),
  );
  const merged = reuseUnchanged(held, { ...balance, assets: held.assets });
  const isSame =
    assets.length === held.assets.length &&
    assets.every((row, place) => row === held.assets[place]);
  return isSame ? merged : { ...merged, assets };
}

type Row = AssetBalance & { primaryNetwork?: NetworkId };

const assetKey = ({ primaryNetwork, assetType, assetId }: Row) =>
  `${primaryNetwork}/${assetType}/${assetId}`;

/** What an account's last known balances say of its assets spares a request for each of them after a restart. */
export function seedAssetCache(held: AccountState, networkId: NetworkId): void {
  for (const row of held.balance?.assets ?? []) seedAssetParameters(networkId, row);
  for (const { sourceBalances } of held.multiNetworkBalance?.assets ?? []) {
    for (const source of sourceBalances) seedAssetParameters(source.networkId, source.balance);
  }
}

export function messageOf(error: unknown, otherwise: string): string {
  return (error instanceof Error && error.message) || otherwise;
}
