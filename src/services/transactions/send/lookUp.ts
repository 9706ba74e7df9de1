import { base64ToBytes, decodeSignedTransaction, type Transaction } from 'algosdk';

import { NetworkService } from '@/services/network/NetworkService';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { type ConfirmationStatus, readConfirmationStatus } from './confirmationStatus';
import { isOpen, journal, type JournalEntry } from './journal';
import { noteState } from './noteState';
import { findWithSameLease } from './otherPhone';

export interface FoundEntry {
  /** Another one than before if another phone has sent an equal transaction instead. */
  entry: JournalEntry;
  /** Undefined if it can't be found out. */
  status?: ConfirmationStatus;
}

/** Asks the network what has become of a submitted transaction, and notes it. Submits nothing, and never rejects. */
export async function lookUp(entry: JournalEntry): Promise<FoundEntry> {
  if (!isOpen(entry))
    return { entry, status: entry.state === 'confirmed' ? 'confirmed' : 'expired' };
  try {
    const members = transactionsOf(entry);
    const network = networkOf(entry);
    const status = await readConfirmationStatus(firstToExpire(entry), network);
    if (status === 'confirmed' || status === 'pending') return await note(entry, status);
    const found = await findWithSameLease(members, network).catch((error) => {
      if (status === 'expired') throw error;
    });
    if (!found) return await note(entry, status);
    const isConfirmed = found.state === 'confirmed';
    if (members.some((member) => member.txID() === found.transactionId))
      return await note(entry, isConfirmed ? 'confirmed' : 'pending');
    // It may have been undone since, so the user has to be told what the state is now
    if (entry.isStateChange && isConfirmed) return await note(entry, 'expired');
    const other = { ...entry, ...found };
    await journal.replace(entry.transactionId, other);
    return { entry: other, status: isConfirmed ? 'confirmed' : 'pending' };
  } catch {
    return { entry };
  }
}

async function note(entry: JournalEntry, status: ConfirmationStatus): Promise<FoundEntry> {
  const states = { confirmed: 'confirmed', pending: 'taken', expired: 'failed' } as const;
  if (status !== 'notFound') await noteState(entry, states[status]);
  return { entry, status };
}

export const transactionsOf = ({ signed }: JournalEntry): Transaction[] =>
  signed.map((member) => decodeSignedTransaction(base64ToBytes(member)).txn);

/** As a group is only confirmed as a whole, it expires together with this member. */
const firstToExpire = (entry: JournalEntry): Transaction =>
  transactionsOf(entry).reduce((first, other) =>
    other.lastValid < first.lastValid ? other : first,
  );

/** In how many rounds it can still be confirmed. Unlike `lookUp`, this needs no indexer. */
export async function countRemainingRounds(entry: JournalEntry): Promise<number> {
  const { lastRound } = await networkOf(entry).getAlgodClient().status().do();
  return Math.max(0, Number(firstToExpire(entry).lastValid - lastRound) + 1);
}

/** Stays the same when the user switches to another network. */
export const networkOf = (entry: JournalEntry): NetworkService =>
  NetworkService.getInstance(networkOfTransaction(transactionsOf(entry)[0])).pinned();
