import { base64ToBytes, decodeSignedTransaction, type Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { type ConfirmationStatus, readConfirmationStatus } from './confirmationStatus';
import { findEqualTransaction } from './findEqualTransaction';
import { journal, type JournalEntry } from './journal';

export interface FoundEntry {
  entry: JournalEntry;
  /** Undefined if it can't be found out. */
  status?: ConfirmationStatus;
}

/**
 * Finds out what has become of a submitted transaction. If it has expired but another phone has sent an equal one, the
 * journal continues with that one.
 */
export async function lookUpEntry(
  entry: JournalEntry,
  network: NetworkService,
): Promise<FoundEntry> {
  const { transactionId, state } = entry;
  if (state === 'confirmed' || state === 'expired') return { entry, status: state };
  try {
    const status = await readConfirmationStatus(firstToExpire(entry), network);
    if (status === 'expired') {
      const equal = await findEqualTransaction(entry, network);
      if (equal) {
        await journal.add(equal, transactionId);
        return { entry: equal, status: equal.state === 'confirmed' ? 'confirmed' : 'pending' };
      }
    }
    // What was only submitted is noted as sent by the request that finishes it, which also counts it
    if (status === 'expired' || (status === 'confirmed' && state === 'taken'))
      await journal.advance(transactionId, status);
    return { entry, status };
  } catch {
    return { entry };
  }
}

/** As a group is only confirmed as a whole, it expires together with this member. */
export const firstToExpire = ({ signed }: JournalEntry): Transaction =>
  signed
    .map((member) => decodeSignedTransaction(base64ToBytes(member)).txn)
    .reduce((first, other) => (other.lastValid < first.lastValid ? other : first));
