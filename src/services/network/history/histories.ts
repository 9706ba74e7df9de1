import type { Arc200Transfer } from '@/services/network/api/lodanTypes';
import type { Connection } from '@/services/network/node/connection';
import { assertAddress, logAndRethrow } from '@/services/network/api/failures';
import { readRecords } from './indexerPages';
import {
  fromArc200Transfers,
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

const endOfList: ReadSpan = { since: 0, until: 0 };
const spanOf = (transfers: readonly Arc200Transfer[], hasMore: boolean): ReadSpan => {
  const times = transfers.map(({ timestamp }) => timestamp * 1000).sort((a, b) => b - a);
  return { since: hasMore ? (times.at(-1) ?? 0) : 0, until: times[0] ?? 0 };
};

/** Where the next page begins in the two lists of the combined history. Undefined for a list that has ended. */
interface Cursors {
  /** The indexer's page token. Empty for the first page. */
  indexerToken?: string;
  /** The number of ARC-200 transfers that were already read from the Lodan API. */
  transferOffset?: number;
}

export function readRecentHistory(
  { indexer }: Connection,
  address: string,
  limit: number,
): Promise<TransactionRecord[]> {
  const log = 'Failed to fetch transaction history:';
  return logAndRethrow(log, 'Failed to fetch transactions', async () => {
    assertAddress(address);
    const { records } = await readRecords(
      indexer.lookupAccountTransactions(address),
      { limit },
      (row) => fromIndexerOfAnyKind(row, address),
    );
    return records.sort(newestFirst);
  });
}

/** Combines a page of the account's transactions with a page of its ARC-200 transfers. */
export function readCombinedHistory(
  { indexer, lodan }: Connection,
  address: string,
  limit: number,
  nextToken?: string,
): Promise<CombinedHistoryPage> {
  const log = 'Failed to fetch complete transaction history:';
  return logAndRethrow(log, 'Failed to fetch transactions', async () => {
    assertAddress(address);
    const { indexerToken, transferOffset }: Cursors = nextToken
      ? JSON.parse(nextToken)
      : { indexerToken: '', transferOffset: 0 };
    const toRecords = (row: IndexerRow) =>
      fromIndexer(row, address).map((record) => ({ ...record, isArc200: false }));
    const [page, tokens] = await Promise.all([
      indexerToken === undefined
        ? undefined
        : readRecords(
            indexer.lookupAccountTransactions(address),
            { limit, nextToken: indexerToken },
            toRecords,
          ),
      transferOffset === undefined
        ? undefined
        : lodan?.getArc200Transfers(address, undefined, transferOffset || undefined, limit),
    ]);
    const transfers = tokens?.transfers ?? [];
    const transactions = [...(page?.records ?? []), ...fromArc200Transfers(transfers)];
    transactions.sort(newestFirst);
    const spans = [page?.span ?? endOfList, spanOf(transfers, !!tokens?.hasMore)];
    if (!page?.nextToken && !tokens?.hasMore) return { transactions, spans };
    const next: Cursors = {
      indexerToken: page?.nextToken,
      transferOffset: tokens?.hasMore ? transferOffset! + tokens.rowCount : undefined,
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
      : readAssetTransfers(connection, address, assetId, limit, nextToken);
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
    return { transactions: [], hasMore: false, spans: [endOfList] };
  }
  const offset = Number.parseInt(nextToken ?? '0', 10);
  const page = await lodan.getArc200Transfers(address, contractId, offset, limit);
  const transactions = fromArc200Transfers(page.transfers)
    .map((transfer) => ({ ...transfer, note: undefined }))
    .sort(newestFirst);
  return {
    transactions,
    nextToken: page.hasMore ? String(offset + page.rowCount) : undefined,
    hasMore: page.hasMore,
    spans: [spanOf(page.transfers, page.hasMore)],
  };
}

/** Payments of the native coin (asset id 0) or transfers of an ASA, including those made by contracts. */
async function readAssetTransfers(
  { indexer }: Connection,
  address: string,
  assetId: number,
  limit: number,
  nextToken?: string,
): Promise<TransactionHistoryPage> {
  const all = indexer.lookupAccountTransactions(address);
  const lookup = assetId === 0 ? all.txType('pay') : all.txType('axfer').assetID(assetId);
  // The indexer also returns application calls with an inner transaction that matches
  const page = await readRecords(lookup, { limit, nextToken }, (row) =>
    fromIndexer(row, address).filter(({ type, ...record }) =>
      assetId === 0 ? type === 'payment' : type === 'asset-transfer' && record.assetId === assetId,
    ),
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
    // The indexer returns the newest transactions first, so search only the round in which the account was created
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
