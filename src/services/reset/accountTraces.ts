import { forgetClaims } from '@/services/claims/claimMemory';
import {
  deleteMessages,
  deleteOrphanedMessages,
} from '@/services/messaging/storage/messageStorage';
import { TransactionTracker } from '@/services/transactions/check/sendingLog';
import { journal } from '@/services/transactions/send/journal';
import { onAccountGone } from './cleanups';

/** What an account has sent, to whom, its messages, and whose allowances it hid, go with it. */
export function watchDeletions(): () => void {
  deleteOrphanedMessages().catch((error) =>
    console.warn('Failed to look for stray messages:', error),
  );
  return onAccountGone(async ({ address }, departure) => {
    if (departure !== 'deleted') return;
    await Promise.all([
      journal.forgetAccount(address),
      TransactionTracker.forgetAccount(address),
      forgetClaims(address),
      deleteMessages(address),
    ]);
  });
}
