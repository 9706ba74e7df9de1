import { TransactionTracker } from '@/services/transactions/paymentLimits';
import { reloadBalancesSoon } from '@/services/transactions/transactionHooks';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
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
  const updated = await journal.update(transactionId, (current) => {
    if (!isOpen(current)) return {};
    return {
      status,
      refusal: hasArrived ? undefined : (refusal ?? current.refusal),
      counted: hasArrived ? undefined : current.counted,
      ...(!isOpen({ status }) && { endedAt: Date.now() }),
    };
  });
  if (!updated) return { ...entry, status, refusal }; // its account was deleted meanwhile
  const { before, after } = updated;
  if (!isOpen(before) || !hasArrived) return after;
  const { address, parties = [], counted } = before;
  if (counted)
    await TransactionTracker.recordTransaction(
      transactionId,
      address,
      counted.to,
      BigInt(counted.amount),
    );
  if (status === 'confirmed') reloadBalancesSoon(address, ...parties);
  return after;
}
