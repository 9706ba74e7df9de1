import { MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import type { IndexerRow } from '@/services/network/history/transactionRecords';
import { NetworkService } from '@/services/network/NetworkService';
import { readPlainly } from '@/services/network/node/sdk';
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

const indexer = () => NetworkService.getInstance(MESSAGING_NETWORK).getIndexerClient();

/** The address's newest payments whose note begins so. */
export async function searchNotes(search: NoteSearch): Promise<{ rows: NoteRow[]; next?: string }> {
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
  const answer = await readPlainly<{ transactions: IndexerRow[]; 'next-token'?: string }>(request);
  return { rows: answer.transactions.map(toNoteRow), next: answer['next-token'] };
}

export async function lookUpNote(transactionId: string): Promise<NoteRow> {
  // It comes from outside, and becomes part of a path
  if (!/^[A-Z2-7]{52}$/.test(transactionId)) throw new Error('Invalid transaction id');
  const request = indexer().lookupTransactionByID(transactionId);
  return toNoteRow((await readPlainly<{ transaction: IndexerRow }>(request)).transaction);
}

const toNoteRow = (row: IndexerRow): NoteRow => ({
  id: row.id ?? '',
  sender: row.sender,
  receiver: row['payment-transaction']?.receiver ?? '',
  note: base64ToText(row.note ?? ''),
  round: Number(row['confirmed-round']) || undefined,
  timestamp: Number(row['round-time']) * 1000 || undefined,
  fee: Number(row.fee) || undefined,
});
