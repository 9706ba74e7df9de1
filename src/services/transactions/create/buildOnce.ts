import type { BuiltTransaction } from '@/services/transactions/types';
import { costOf } from './fees';

const CACHE_TTL_MS = 300_000;
const MAX_CACHE_ENTRIES = 100;

const entries = new Map<string, { timestamp: number; txn: BuiltTransaction }>();

export interface Building<T extends BuiltTransaction = BuiltTransaction> {
  /** Equal for two requests only when they ask for the same. */
  key: string;
  build: () => Promise<T>;
  /** What the user was shown, which `build` keeps to as well. */
  maxCost?: bigint;
}

/**
 * The one place where what a request asks for becomes its transaction, for whoever signs it. The same request finds
 * the same one again until `forgetBuilt`, unless that costs more than what is shown by now.
 */
export async function buildOnce<T extends BuiltTransaction>(building: Building<T>): Promise<T> {
  const { key, build, maxCost } = building;
  const known = entries.get(key);
  if (known && isOfUse(known)) {
    const built = known.txn as T;
    if (maxCost === undefined || costOf(built) <= maxCost) return built;
  }
  const txn = await build();
  entries.delete(key); // so that the order of the map is the order of age
  for (const [oldKey, entry] of entries)
    if (!isOfUse(entry) || entries.size >= MAX_CACHE_ENTRIES) entries.delete(oldKey);
  entries.set(key, { timestamp: Date.now(), txn });
  return txn;
}

/** The journal answers for what was signed. */
export const forgetBuilt = (key: string) => entries.delete(key);

const isOfUse = ({ timestamp }: { timestamp: number }) =>
  Math.abs(Date.now() - timestamp) <= CACHE_TTL_MS;
