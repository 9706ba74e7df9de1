import type { AssetBalance } from '../../services/network/types';
import { reuseUnchanged } from '../../utils/reuseUnchanged';

const freshFor = 30_000;

/** A time in the future comes from a clock that was wrong. */
export function isFresh(lastUpdated: number): boolean {
  const age = Date.now() - lastUpdated;
  return age >= 0 && age <= freshFor;
}

/** The answer to an earlier question must not replace that to a later one. */
export function isOvertaken(startedAt: number, lastUpdated: number): boolean {
  return startedAt < lastUpdated && lastUpdated <= Date.now();
}

/** The new balance; its assets that did not change keep their identity, and with it their rows. */
export function mergeBalance<Balance>(held: Balance | undefined, balance: Balance): Balance {
  return reuseUnchanged(held, balance, assetKey);
}

function assetKey(row: object): string | undefined {
  if (!('assetId' in row)) return undefined;
  const { assetId, assetType, primaryNetwork } = row as AssetBalance & { primaryNetwork?: string };
  return `${primaryNetwork}/${assetType}/${assetId}`;
}

export function messageOf(error: unknown, otherwise: string): string {
  return (error instanceof Error && error.message) || otherwise;
}
