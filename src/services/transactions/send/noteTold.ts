import { toldNow } from './corrections';
import { followPayments } from './followPayments';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';

/**
 * Notes that the user is told how a transaction stands according to `entry`, even if more is known by now: followPayments then
 * corrects it. Follows it as long as it can still end otherwise.
 */
export async function noteTold({ transactionId, status }: JournalEntry): Promise<void> {
  await journal.update(transactionId, ({ told }) => toldNow({ status, told }));
  void followPayments();
}
