import { forgetClaims } from '@/services/claims/claimStorage';
import {
  deleteMessages,
  deleteOrphanedMessages,
} from '@/services/messaging/storage/messageStorage';
import { TransactionTracker } from '@/services/transactions/paymentLimits';
import { journal } from '@/services/transactions/send/journal/journal';
import { onAccountRemoved } from './cleanups';

/** When an account is deleted, this also deletes its messages, sent transactions and hidden claims. */
export function deleteDataWithAccounts(): () => void {
  deleteOrphanedMessages().catch((error) =>
    console.warn('Failed to delete orphaned messages:', error),
  );
  return onAccountRemoved(async ({ address }, removed) => {
    if (removed !== 'account') return;
    await Promise.all([
      journal.forgetAccount(address),
      TransactionTracker.forgetAccount(address),
      forgetClaims(address),
      deleteMessages(address),
    ]);
  });
}
