import { toldNow } from './corrections';
import { followPayments } from './followPayments';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';

/**
 * Notes that the user is told what `entry` says, which may be outdated by now. Then follows the transaction, so that the user
 * learns if it ends otherwise.
 */
export async function noteTold({ transactionId, status }: JournalEntry): Promise<void> {
  await journal.update(transactionId, ({ told }) => toldNow({ status, told }));
  void followPayments();
}
