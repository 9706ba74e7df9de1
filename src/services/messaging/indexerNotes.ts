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
  /** Leaves out what others wrote to the address, of which there can be any amount. */
  isSender?: boolean;
  beforeRound?: number;
}

const indexer = () => NetworkService.getInstance(MESSAGING_NETWORK).getIndexerClient();

/** The address's newest payments whose note begins so. */
export async function searchNotes(search: NoteSearch): Promise<NoteRow[]> {
  const { address, prefix, limit, isSender, beforeRound } = search;
  let request = indexer()
    .searchForTransactions()
    .address(address)
    .txType('pay')
    .notePrefix(new TextEncoder().encode(prefix))
    .limit(limit);
  if (isSender) request = request.addressRole('sender');
  if (beforeRound) request = request.maxRound(beforeRound - 1);
  const { transactions } = await readPlainly<{ transactions: IndexerRow[] }>(request);
  return transactions.map(toNoteRow);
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
