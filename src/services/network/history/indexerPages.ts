import type { Indexer } from 'algosdk';

import {
  limitsForList,
  requestRawJson,
  withFewerRowsIfTooLarge,
} from '@/services/network/node/sdk';
import type { ReadSpan, TransactionRecord } from '@/services/network/types';
import { isIndexerRow } from './indexerRow';
import type { IndexerRow } from './transactionRecords';

const MAX_REQUESTS = 10;

type Lookup = ReturnType<Indexer['lookupAccountTransactions']>;

/** Leaves out invalid rows. */
async function readPage(lookup: Lookup, limit: number) {
  const page = await requestRawJson<{ transactions: unknown[]; 'next-token'?: string }>(
    lookup.limit(limit),
    limitsForList(limit),
  );
  const transactions = page.transactions.filter(isIndexerRow);
  const invalid = page.transactions.length - transactions.length;
  if (invalid > 0) console.warn(`${invalid} transactions left out, as they cannot be read`);
  return { ...page, transactions };
}

interface Records {
  records: TransactionRecord[];
  nextToken?: string;
  /** The time span of all rows that were read, including those without a record. */
  span: ReadSpan;
}

/**
 * Requests pages until there are enough rows and at least one record, or no more pages. A page's length and token don't
 * tell whether it is the last: indexers may return short pages in between, and a token with the last page.
 */
export const readRecords = (
  lookup: Lookup,
  { limit, nextToken }: { limit: number; nextToken?: string },
  toRecords: (row: IndexerRow) => TransactionRecord[],
): Promise<Records> =>
  withFewerRowsIfTooLarge(limit, (limit) => readUpTo(limit, lookup, nextToken, toRecords));

async function readUpTo(
  limit: number,
  lookup: Lookup,
  nextToken: string | undefined,
  toRecords: (row: IndexerRow) => TransactionRecord[],
): Promise<Records> {
  const read: Records = { records: [], nextToken, span: { since: 0, until: 0 } };
  let rows = 0;
  for (let request = 0; request < MAX_REQUESTS; request++) {
    const page = await readPage(read.nextToken ? lookup.nextToken(read.nextToken) : lookup, limit);
    const timeOf = (row?: IndexerRow) => (row?.['round-time'] ?? 0) * 1000;
    read.span.until ||= timeOf(page.transactions[0]);
    read.span.since = timeOf(page.transactions.at(-1)) || read.span.since;
    read.records.push(...page.transactions.flatMap(toRecords));
    read.nextToken = page['next-token'] || undefined;
    rows += page.transactions.length;
    if (!read.nextToken || (rows >= limit && read.records.length > 0)) break;
  }
  if (!read.nextToken) read.span.since = 0;
  return read;
}
