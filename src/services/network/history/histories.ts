import type { Connection } from '@/services/network/node/connection';
import { assertAddress, logAndRethrow } from '@/services/network/api/failures';
import { readPage, readRecords } from './indexerPages';
import {
  fromArc200Transfer,
  fromInnerTransactions,
  fromIndexer,
  fromIndexerOfAnyKind,
  type IndexerRow,
} from './transactionRecords';
import type {
  CombinedHistoryPage,
  FirstTransaction,
  ReadSpan,
  TransactionHistoryPage,
  TransactionRecord,
} from '@/services/network/types';

const newestFirst = (a: TransactionRecord, b: TransactionRecord) => b.timestamp - a.timestamp;

const nothingLeft: ReadSpan = { since: 0, until: 0 };
const spanOf = (rows: TransactionRecord[], hasMore: boolean): ReadSpan => ({
  since: hasMore ? (rows.at(-1)?.timestamp ?? 0) : 0,
  until: rows[0]?.timestamp ?? 0,
});

/** Where the two lists of the combined history go on. One that has ended is absent. */
interface Cursors {
  /** The indexer's token; empty at the start. */
  own?: string;
  offset?: number;
}

export function readRecentHistory(
  { indexer }: Connection,
  address: string,
  limit: number,
): Promise<TransactionRecord[]> {
  const log = 'Failed to fetch transaction history:';
  return logAndRethrow(log, 'Failed to fetch transactions', async () => {
    assertAddress(address);
    const { transactions } = await readPage(
      indexer.lookupAccountTransactions(address).limit(limit),
    );
    return transactions.flatMap((row) => fromIndexerOfAnyKind(row, address)).sort(newestFirst);
  });
}

/** A page of the account's transactions and one of its ARC-200 transfers: each list goes on by itself. */
export function readCombinedHistory(
  { indexer, lodan }: Connection,
  address: string,
  limit: number,
  nextToken?: string,
): Promise<CombinedHistoryPage> {
  const log = 'Failed to fetch complete transaction history:';
  return logAndRethrow(log, 'Failed to fetch transactions', async () => {
    assertAddress(address);
    const { own, offset }: Cursors = nextToken ? JSON.parse(nextToken) : { own: '', offset: 0 };
    const toRecords = (row: IndexerRow) =>
      fromIndexer(row, address).map((record) => ({ ...record, isArc200: false }));
    const [page, tokens] = await Promise.all([
      own === undefined
        ? undefined
        : readRecords(
            indexer.lookupAccountTransactions(address),
            { limit, nextToken: own },
            toRecords,
          ),
      offset === undefined
        ? undefined
        : lodan?.getArc200Transfers(address, undefined, offset || undefined, limit),
    ]);
    const transfers = tokens?.transfers.map(fromArc200Transfer).sort(newestFirst) ?? [];
    const transactions = [...(page?.records ?? []), ...transfers].sort(newestFirst);
    const spans = [page?.span ?? nothingLeft, spanOf(transfers, !!tokens?.hasMore)];
    if (!page?.nextToken && !tokens?.hasMore) return { transactions, spans };
    const next: Cursors = {
      own: page?.nextToken,
      offset: tokens?.hasMore ? offset! + tokens.rowCount : undefined,
    };
    return { transactions, nextToken: JSON.stringify(next), spans };
  });
}

export function readAssetHistory(
  connection: Connection,
  address: string,
  assetId: number,
  isArc200: boolean,
  limit: number,
  nextToken?: string,
): Promise<TransactionHistoryPage> {
  const log = 'Failed to fetch asset transaction history:';
  return logAndRethrow(log, 'Failed to fetch asset transactions', async () => {
    assertAddress(address);
    return isArc200
      ? readTokenTransfers(connection, address, assetId, limit, nextToken)
      : readAssetMovements(connection, address, assetId, limit, nextToken);
  });
}

async function readTokenTransfers(
  { lodan }: Connection,
  address: string,
  contractId: number,
  limit: number,
  nextToken?: string,
): Promise<TransactionHistoryPage> {
  if (!lodan) {
    console.warn('ARC-200 transfers not available on this network');
    return { transactions: [], hasMore: false, spans: [nothingLeft] };
  }
  const offset = Number.parseInt(nextToken ?? '0', 10);
  const page = await lodan.getArc200Transfers(address, contractId, offset, limit);
  const transactions = page.transfers
    .map((transfer) => ({ ...fromArc200Transfer(transfer), note: undefined }))
    .sort(newestFirst);
  return {
    transactions,
    nextToken: page.hasMore ? String(offset + page.rowCount) : undefined,
    hasMore: page.hasMore,
    spans: [spanOf(transactions, page.hasMore)],
  };
}

/** Payments for the native coin (asset id 0), transfers for an ASA. */
async function readAssetMovements(
  { indexer }: Connection,
  address: string,
  assetId: number,
  limit: number,
  nextToken?: string,
): Promise<TransactionHistoryPage> {
  const all = indexer.lookupAccountTransactions(address);
  const lookup = assetId === 0 ? all.txType('pay') : all.txType('axfer').assetID(assetId);
  const moves = (row: IndexerRow) =>
    assetId === 0
      ? row['tx-type'] === 'pay'
      : Number(row['asset-transfer-transaction']?.['asset-id']) === assetId;
  // The indexer also finds calls whose contracts moved it
  const page = await readRecords(lookup, { limit, nextToken }, (row) =>
    moves(row) ? fromIndexerOfAnyKind(row, address) : fromInnerTransactions(row, address, assetId),
  );
  const { records: transactions, nextToken: next, span } = page;
  return { transactions, nextToken: next, hasMore: !!next, spans: [span] };
}

/** The account's oldest transaction. */
export async function readFirstTransaction(
  { indexer }: Connection,
  address: string,
): Promise<FirstTransaction | undefined> {
  try {
    assertAddress(address);
    // Histories come newest first, so the round in which the account appeared has to be known
    const { account } = await indexer.lookupAccountByID(address).exclude('all').do();
    const round = account.createdAtRound;
    if (!round) return undefined;
    const { transactions } = await indexer
      .lookupAccountTransactions(address)
      .minRound(round)
      .maxRound(round)
      .do();
    const first = transactions.at(-1);
    return (
      first && {
        timestamp: first.roundTime ? first.roundTime * 1000 : Date.now(),
        round: Number(first.confirmedRound),
        id: first.id ?? '',
      }
    );
  } catch (error) {
    console.error(`Failed to fetch first transaction for ${address}:`, error);
    return undefined;
  }
}
