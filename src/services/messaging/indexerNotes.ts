import { MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { isIndexerRow } from '@/services/network/history/indexerRow';
import type { IndexerRow } from '@/services/network/history/transactionRecords';
import { NetworkService } from '@/services/network/NetworkService';
import { requestRawJson } from '@/services/network/node/sdk';
import { base64ToText } from './notes/messageNotes';
import type { NoteRow } from './types';

interface NoteSearch {
  address: string;
  prefix: string;
  limit: number;
  /** Absent: either. */
  role?: 'sender' | 'receiver';
  fromRound?: number;
  beforeRound?: number;
  /** From the answer before. */
  next?: string;
}

interface SearchResponse {
  transactions: unknown[];
  'current-round'?: number;
  'next-token'?: string;
}

interface NotePage {
  rows: NoteRow[];
  /** The last one that the indexer has. */
  reachedRound?: number;
  next?: string;
}

const indexer = () => NetworkService.getInstance(MESSAGING_NETWORK).getIndexerClient();

/**
 * The address's newest payments whose note begins so. A row that can't be read is nobody's and says nothing, but keeps its
 * place: by the number of rows and their rounds callers know whether there are more.
 */
export async function searchNotes(search: NoteSearch): Promise<NotePage> {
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
  const answer = await requestRawJson<SearchResponse>(request);
  return {
    rows: answer.transactions.map((row) => toNoteRow(row) ?? placeholderRow(row)),
    reachedRound: Number(answer['current-round']) || undefined,
    next: answer['next-token'],
  };
}

export async function lookUpNote(transactionId: string): Promise<NoteRow> {
  // It comes from outside, and becomes part of a path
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
  const known = Number.isSafeInteger(round) ? { round: Number(round) } : undefined;
  return { id: '', sender: '', receiver: '', note: '', ...known };
}
