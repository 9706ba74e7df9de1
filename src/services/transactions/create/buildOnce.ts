import type { SendRequest } from '@/services/transactions/sendRequest';
import type { BuiltTransaction } from '@/services/transactions/types';
import { costOf } from './fees';

const CACHE_TTL_MS = 300_000;
const MAX_CACHE_ENTRIES = 100;

const entries = new Map<string, { timestamp: number; txn: BuiltTransaction }>();

type BuildRequest<T extends BuiltTransaction = BuiltTransaction> = Pick<
  SendRequest<T>,
  'key' | 'content' | 'build' | 'maxCost'
>;

/**
 * Builds a request's transactions, or returns them from the cache, where they stay for 5 minutes or until
 * `forgetBuilt`. A cached result that costs more than `maxCost` is built again.
 */
export async function buildOnce<T extends BuiltTransaction>(request: BuildRequest<T>): Promise<T> {
  const { build, maxCost } = request;
  const id = idOf(request);
  const cached = entries.get(id);
  if (cached && isFresh(cached)) {
    const built = cached.txn as T;
    if (maxCost === undefined || costOf(built) <= maxCost) return built;
  }
  const txn = await build();
  entries.delete(id); // so that the oldest entry is always the first one
  for (const [oldKey, entry] of entries)
    if (!isFresh(entry) || entries.size >= MAX_CACHE_ENTRIES) entries.delete(oldKey);
  entries.set(id, { timestamp: Date.now(), txn });
  return txn;
}

/** Called once the transactions are signed. From then on the journal prevents duplicates. */
export const forgetBuilt = (request: BuildRequest) => entries.delete(idOf(request));

/** Two requests have the same key and content only if they ask for the same. */
const idOf = ({ key, content = '' }: BuildRequest) => key + content;

const isFresh = ({ timestamp }: { timestamp: number }) =>
  Math.abs(Date.now() - timestamp) <= CACHE_TTL_MS;
