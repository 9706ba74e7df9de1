import { toldNow } from './corrections';
import { followPayments } from './followPayments';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';

/** Notes that the user is told how a transaction stands, and follows it as long as it can still end otherwise. */
export async function noteTold({ transactionId }: JournalEntry): Promise<void> {
  await journal.update(transactionId, toldNow);
  void followPayments();
}
