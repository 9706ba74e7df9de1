import { journal, turnedTo } from './journal';
import type { JournalEntry } from './journalEntry';
import { TransactionTracker } from './sendingLog';
import { reloadBalancesSoon } from './transactionHooks';
import { isOpen, type TransactionStatus } from './transactionStatus';

/**
 * Notes what is known of a transaction now, and does what follows from it, once for each: also if the user no longer waits
 * for it, or another screen finds it out. Returns the entry as it is then.
 */
export async function noteStatus(
  entry: JournalEntry,
  status: TransactionStatus,
  refusal?: string,
): Promise<JournalEntry> {
  const { transactionId } = entry;
  const hasArrived = status === 'pending' || status === 'confirmed';
  let noted: JournalEntry = { ...entry, status, refusal };
  const before = await journal.update(transactionId, (current) => {
    // That nobody has it doesn't mean that it would be accepted now
    const isKnown = status === 'unknown' && !refusal && current.status === 'refused';
    if (!isOpen(current) || isKnown) return (noted = current);
    const changes = {
      status,
      refusal: hasArrived ? undefined : (refusal ?? current.refusal),
      counted: hasArrived ? undefined : current.counted,
      ...(status === 'expired' && { expiredAt: Date.now() }),
    };
    noted = { ...turnedTo(transactionId, current), ...changes };
    return status === 'confirmed' ? noted : changes;
  });
  if (!before || !isOpen(before) || !hasArrived) return noted;
  const { address, parties = [], counted } = before;
  if (counted)
    await TransactionTracker.recordTransaction(
      transactionId,
      address,
      counted.to,
      BigInt(counted.amount),
    );
  if (status === 'confirmed') reloadBalancesSoon(address, ...parties);
  return noted;
}
