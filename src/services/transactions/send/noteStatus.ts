import { journal, switchTransaction } from './journal';
import type { JournalEntry } from './journalEntry';
import { TransactionTracker } from './paymentLimits';
import { reloadBalancesSoon } from './transactionHooks';
import { isOpen, type TransactionStatus } from './transactionStatus';

/**
 * Notes what is known of a transaction now. Once it has arrived, also counts it towards the limits on payments and reloads
 * the balances: once for each, whoever finds it out, and also if the user no longer waits. Returns the entry as it is then.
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
    // A node has refused it before, and that no node has it now is no news
    const isStillRefused = status === 'unknown' && !refusal && current.status === 'refused';
    if (!isOpen(current) || isStillRefused) return (noted = current);
    const changes = {
      status,
      refusal: hasArrived ? undefined : (refusal ?? current.refusal),
      counted: hasArrived ? undefined : current.counted,
      ...(status === 'expired' && { expiredAt: Date.now() }),
    };
    noted = { ...switchTransaction(transactionId, current), ...changes };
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
