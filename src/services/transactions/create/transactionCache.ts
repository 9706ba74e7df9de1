import type { BuiltTransaction } from '@/services/transactions/types';
import { costOf } from './fees';

const CACHE_TTL_MS = 300_000;
const MAX_CACHE_ENTRIES = 100;

const entries = new Map<string, { timestamp: number; txn: BuiltTransaction }>();

/**
 * Transactions that were built but perhaps not sent. A repeated request finds its own again: the
 * same transaction can't be confirmed twice.
 */
export const transactionCache = {
  /** Nothing also when it costs more than what is shown by now. */
  get(key: string, maxCost?: bigint): BuiltTransaction | null {
    const entry = entries.get(key);
    if (!entry) return null;
    const isTooDear = maxCost !== undefined && costOf(entry.txn) > maxCost;
    if (!isTooDear && Math.abs(Date.now() - entry.timestamp) <= CACHE_TTL_MS) return entry.txn;
    entries.delete(key);
    return null;
  },

  set(key: string, txn: BuiltTransaction): void {
    const now = Date.now();
    entries.delete(key); // so that the order of the map is the order of age
    for (const [oldKey, { timestamp }] of entries)
      if (now - timestamp > CACHE_TTL_MS || entries.size >= MAX_CACHE_ENTRIES)
        entries.delete(oldKey);
    entries.set(key, { timestamp: now, txn });
  },

  delete(key: string): void {
    entries.delete(key);
  },
};
