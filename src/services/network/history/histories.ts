import type { Connection } from '@/services/network/node/connection';
import { assertAddress, reporting } from '@/services/network/api/failures';
import { readPlainly } from '@/services/network/node/sdk';
import {
  fromArc200Transfer,
  fromIndexer,
  fromIndexerOfAnyKind,
  type IndexerRow,
} from './transactionRecords';
import type {
  CombinedHistoryPage,
  FirstTransaction,
  TransactionHistoryPage,
  TransactionRecord,
} from '@/services/network/types';

const newestFirst = (a: TransactionRecord, b: TransactionRecord) => b.timestamp - a.timestamp;

interface IndexerPage {
  transactions: IndexerRow[];
  'next-token'?: string;
}

const readPage = readPlainly<IndexerPage>;

export function readRecentHistory(
  { indexer }: Connection,
  address: string,
  limit: number,
): Promise<TransactionRecord[]> {
  const log = 'Failed to fetch transaction history:';
  return reporting(log, 'Failed to fetch transactions', async () => {
    assertAddress(address);
    const { transactions } = await readPage(
      indexer.lookupAccountTransactions(address).limit(limit),
    );
    return transactions.map(fromIndexerOfAnyKind).sort(newestFirst);
  });
}

/** A page of the account's transactions, and with every page its newest ARC-200 transfers. */
export function readCombinedHistory(
  { indexer, lodan }: Connection,
  address: string,
  limit: number,
  nextToken?: string,
): Promise<CombinedHistoryPage> {
  const log = 'Failed to fetch complete transaction history:';
  return reporting(log, 'Failed to fetch transactions', async () => {
    assertAddress(address);
    const lookup = indexer.lookupAccountTransactions(address).limit(limit);
    const [page, tokens] = await Promise.all([
      readPage(nextToken ? lookup.nextToken(nextToken) : lookup),
      lodan?.getArc200Transfers(address, undefined, undefined, limit),
    ]);
    const rows = page.transactions.flatMap((row) => {
      const record = fromIndexer(row);
      return record ? [{ ...record, isArc200: false }] : [];
    });
    const transfers = tokens?.transfers.map(fromArc200Transfer) ?? [];
    return {
      transactions: [...rows, ...transfers].sort(newestFirst),
      nextToken: page['next-token'] || undefined,
    };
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
  return reporting(log, 'Failed to fetch asset transactions', async () => {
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
    return { transactions: [], hasMore: false };
  }
  const offset = Number.parseInt(nextToken ?? '0', 10);
  const page = await lodan.getArc200Transfers(address, contractId, offset, limit);
  return {
    transactions: page.transfers
      .map((transfer) => ({ ...fromArc200Transfer(transfer), note: undefined }))
      .sort(newestFirst),
    nextToken: page.hasMore ? String(offset + page.transfers.length) : undefined,
    hasMore: page.hasMore,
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
  let lookup = indexer.lookupAccountTransactions(address).limit(limit);
  lookup = assetId === 0 ? lookup.txType('pay') : lookup.txType('axfer').assetID(assetId);
  if (nextToken) lookup = lookup.nextToken(nextToken);
  const page = await readPage(lookup);
  const moves = (row: IndexerRow) =>
    assetId === 0 || Number(row['asset-transfer-transaction']?.['asset-id']) === assetId;
  return {
    transactions: page.transactions.filter(moves).map(fromIndexerOfAnyKind),
    nextToken: page['next-token'] || undefined,
    hasMore: !!page['next-token'],
  };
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
