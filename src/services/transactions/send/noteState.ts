import { journal, type JournalEntry } from './journal';
import { TransactionTracker } from './sendingLog';
import { reloadBalancesSoon } from './transactionHooks';

/**
 * Notes how far a submitted transaction has come, and does what follows from it, once for each transaction: also if the
 * user no longer waits for it, or another screen finds it out.
 */
export async function noteState(
  { transactionId }: JournalEntry,
  state: 'taken' | 'failed' | 'confirmed',
  refusal?: string,
): Promise<void> {
  const before = await journal.advance(transactionId, state, refusal);
  if (!before) return;
  const { address, parties = [], counted } = before;
  if (counted && before.state === 'submitted' && state !== 'failed')
    await TransactionTracker.recordTransaction(
      transactionId,
      address,
      counted.to,
      BigInt(counted.amount),
    );
  if (state === 'confirmed') reloadBalancesSoon(address, ...parties);
}
