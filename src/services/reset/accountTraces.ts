import { forgetHiddenClaims } from '@/services/claims/hiddenClaims';
import { TransactionTracker } from '@/services/transactions/check/sendingLog';
import { journal } from '@/services/transactions/send/journal';
import { onAccountGone } from './farewells';

/** What an account has sent, to whom, and whose allowances it hid, goes with it. */
export const watchDeletions = () =>
  onAccountGone(async ({ address }, departure) => {
    if (departure !== 'deleted') return;
    await Promise.all([
      journal.forgetAccount(address),
      TransactionTracker.forgetAccount(address),
      forgetHiddenClaims(address),
    ]);
  });
