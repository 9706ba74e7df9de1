import { MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { isIndexerRow } from '@/services/network/history/indexerRow';
import type { IndexerRow } from '@/services/network/history/transactionRecords';
import { NetworkService } from '@/services/network/NetworkService';
import {
  limitsForList,
  requestRawJson,
  withFewerRowsIfTooLarge,
} from '@/services/network/node/sdk';
import { base64ToText } from './notes/messageNotes';
import type { NoteRow } from './types';

interface NoteSearch {
  address: string;
  prefix: string;
  limit: number;
  /** Without it, both. */
  role?: 'sender' | 'receiver';
  fromRound?: number;
  beforeRound?: number;
  /** The page token of the previous response. */
  next?: string;
}

interface SearchResponse {
  transactions: unknown[];
  'current-round'?: number;
  'next-token'?: string;
}

interface NotePage {
  rows: NoteRow[];
  /** The indexer's last round. */
  reachedRound?: number;
  next?: string;
}

const indexer = () => NetworkService.getInstance(MESSAGING_NETWORK).getIndexerClient();

/**
 * The newest payments of an address whose note begins with `prefix`. Invalid rows are returned as empty ones, because
 * callers need the number of rows and their rounds to find out whether there is another page.
 */
export async function searchNotes(search: NoteSearch, maxRows = search.limit): Promise<NotePage> {
  let limit = 0;
  const page = await withFewerRowsIfTooLarge(Math.min(search.limit, maxRows), (fewer) => {
    limit = fewer;
    return requestNotes({ ...search, limit });
  });
  // Payments of a contract count one by one, but come as a single row, which has no receiver
  const isFull = page.rows.length >= limit || page.rows.some(({ receiver }) => !receiver);
  // For callers, a page that isn't full is the last
  const missing = search.limit - page.rows.length;
  if (missing <= 0 || !isFull || !page.next) return page;
  const rest = { ...search, limit: missing, next: page.next };
  const { rows, next } = await searchNotes(rest, 2 * limit); // those that follow may be smaller
  return { ...page, rows: [...page.rows, ...rows], next };
}

async function requestNotes(search: NoteSearch): Promise<NotePage> {
  const { address, prefix, limit, role, fromRound, beforeRound, next } = search;
  let request = indexer()
    .searchForTransactions()
    .address(address)
    .txType('pay')
    .notePrefix(new TextEncoder().encode(prefix))
    .limit(limit);
  if (role) request = request.addressRole(role);
  if (fromRound) request = request.minRound(fromRound);
  if (beforeRound) request = request.maxRound(beforeRound - 1);
  if (next) request = request.nextToken(next);
  const response = await requestRawJson<SearchResponse>(request, limitsForList(limit));
  return {
    rows: response.transactions.map((row) => toNoteRow(row) ?? placeholderRow(row)),
    reachedRound: Number(response['current-round']) || undefined,
    next: response['next-token'],
  };
}

export async function lookUpNote(transactionId: string): Promise<NoteRow> {
  // Validated because it comes from outside and becomes part of a URL
  if (!/^[A-Z2-7]{52}$/.test(transactionId)) throw new Error('Invalid transaction id');
  const request = indexer().lookupTransactionByID(transactionId);
  const { transaction } = await requestRawJson<{ transaction: unknown }>(request);
  const row = toNoteRow(transaction);
  if (!row) throw new Error('The transaction cannot be read');
  return row;
}

function toNoteRow(row: unknown): NoteRow | undefined {
  const note = isIndexerRow(row) && readNote(row);
  if (!note) return undefined;
  return {
    id: row.id ?? '',
    sender: row.sender,
    receiver: row['payment-transaction']?.receiver ?? '',
    note,
    round: Number(row['confirmed-round']) || undefined,
    timestamp: Number(row['round-time']) * 1000 || undefined,
    fee: Number(row.fee) || undefined,
  };
}

function readNote({ note }: IndexerRow): string | undefined {
  try {
    return note && base64ToText(note);
  } catch {
    return undefined;
  }
}

function placeholderRow(row: unknown): NoteRow {
  const round = (row as Partial<IndexerRow> | null)?.['confirmed-round'];
  const validRound = Number.isSafeInteger(round) ? { round: Number(round) } : undefined;
  return { id: '', sender: '', receiver: '', note: '', ...validRound };
}
