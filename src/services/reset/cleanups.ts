import { onWalletChange } from '@/services/accounts/record/walletChanges';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

type Cleanup = () => Promise<void>;

const TIME_LIMIT = 5_000;
const cleanups = new Set<Cleanup>();
const memoryCleanups = new Set<Cleanup>();

/** Either the whole account, or only its key, for example because it was moved to a signer phone. */
export type Removed = 'account' | 'key';

/**
 * Calls the listener after an account or its key was removed from the stored wallet, also by a restore that doesn't
 * contain the account, but not by a reset. Its errors are only logged.
 */
export function onAccountRemoved(
  listener: (account: AccountRecord, removed: Removed) => void | Promise<void>,
): () => void {
  const notify = async (account: AccountRecord, removed: Removed) => {
    try {
      await listener(account, removed);
    } catch (error) {
      console.warn('Failed to clean up after the removal of an account:', error);
    }
  };
  return onWalletChange((before, after) => {
    for (const account of before) {
      const now = after.find(({ address }) => address === account.address);
      if (!now) void notify(account, 'account');
      else if (hasOwnKey(account) && !hasOwnKey(now)) void notify(account, 'key');
    }
  });
}

/**
 * Registers a task that needs the wallet's data and must run before a reset deletes it, such as unsubscribing from push
 * notifications. The reset continues if the task fails or takes too long.
 */
export function beforeWalletReset(cleanup: Cleanup): () => void {
  cleanups.add(cleanup);
  return () => cleanups.delete(cleanup);
}

/**
 * Registers a task that clears copies of the wallet's data in memory, which could otherwise be stored again. It runs
 * before a reset and before a restore.
 */
export function beforeWalletDataDeletion(cleanup: Cleanup): void {
  memoryCleanups.add(cleanup);
}

export const runCleanups = () => runAll([...cleanups, ...memoryCleanups]);

export const clearDataInMemory = () => runAll([...memoryCleanups]);

async function runAll(tasks: Cleanup[]): Promise<void> {
  await withTimeLimit(Promise.allSettled(tasks.map(async (task) => task())), TIME_LIMIT);
}
