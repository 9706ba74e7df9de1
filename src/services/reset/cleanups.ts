import { onWalletChange } from '@/services/accounts/record/walletChanges';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

type Cleanup = () => Promise<void>;

const TIME_LIMIT = 5_000;
const cleanups = new Set<Cleanup>();
const memories = new Set<Cleanup>();

/** "keyLeft": the account stays in the wallet, but its key is no longer on this phone. */
export type Departure = 'deleted' | 'keyLeft';

/**
 * Hears of each account that was deleted or whose key left, once that is stored; a restore counts as
 * deleting the accounts that it does not bring back. Nobody waits for the listener, and its failure is
 * only logged. A reset is not told here.
 */
export function onAccountGone(
  listener: (account: AccountRecord, departure: Departure) => void | Promise<void>,
): () => void {
  const tell = async (account: AccountRecord, departure: Departure) => {
    try {
      await listener(account, departure);
    } catch (error) {
      console.warn('Failed to let go of an account:', error);
    }
  };
  return onWalletChange((before, after) => {
    for (const account of before) {
      const now = after.find(({ address }) => address === account.address);
      if (!now) void tell(account, 'deleted');
      else if (hasOwnKey(account) && !hasOwnKey(now)) void tell(account, 'keyLeft');
    }
  });
}

/**
 * Registers what has to be told to others before the wallet's data is gone, such as a push service that
 * would go on reporting its payments. It may fail or take too long: the reset goes on.
 */
export function beforeWalletReset(cleanup: Cleanup): () => void {
  cleanups.add(cleanup);
  return () => cleanups.delete(cleanup);
}

/**
 * Registers how to forget what is held in memory of the wallet's stored data, which could otherwise be
 * written back. It runs at a reset, and at a restore too: there sessions and subscriptions of the accounts
 * that stay go on, so nobody else is told.
 */
export function beforeWalletDataGoes(forget: Cleanup): void {
  memories.add(forget);
}

export const runCleanups = () => runAll([...cleanups, ...memories]);

export const forgetHeldData = () => runAll([...memories]);

async function runAll(tasks: Cleanup[]): Promise<void> {
  await withTimeLimit(Promise.allSettled(tasks.map(async (task) => task())), TIME_LIMIT);
}
