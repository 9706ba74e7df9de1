import type { Indexer } from 'algosdk';

import { requestRawJson } from '@/services/network/node/sdk';
import type { ReadSpan, TransactionRecord } from '@/services/network/types';
import { isIndexerRow } from './indexerRow';
import type { IndexerRow } from './transactionRecords';

const MAX_REQUESTS = 10;

type Lookup = ReturnType<Indexer['lookupAccountTransactions']>;

/** A row that can't be read is left out, and its neighbours stay. */
export async function readPage(lookup: Lookup) {
  const page = await requestRawJson<{ transactions: unknown[]; 'next-token'?: string }>(lookup);
  const transactions = page.transactions.filter(isIndexerRow);
  const odd = page.transactions.length - transactions.length;
  if (odd > 0) console.warn(`${odd} transactions left out, as they cannot be read`);
  return { ...page, transactions };
}

interface Records {
  records: TransactionRecord[];
  nextToken?: string;
  /** Of all rows that were read, shown or not. */
  span: ReadSpan;
}

/**
 * A page that is worth showing. An indexer gives a token with its last page too, and can give a short page
 * that is not the last: only asking on tells them apart. It also asks on while no row makes a record.
 */
export async function readRecords(
  lookup: Lookup,
  { limit, nextToken }: { limit: number; nextToken?: string },
  toRecords: (row: IndexerRow) => TransactionRecord[],
): Promise<Records> {
  const read: Records = { records: [], nextToken, span: { since: 0, until: 0 } };
  let rows = 0;
  for (let request = 0; request < MAX_REQUESTS; request++) {
    const page = await readPage(
      (read.nextToken ? lookup.nextToken(read.nextToken) : lookup).limit(limit),
    );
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
