import type { Correction } from './send/journal/corrections';

interface TransactionHooks {
  /** Reloads the balances of those addresses that are accounts of the wallet. */
  reloadBalances?: (addresses: string[]) => void;
  /**
   * Tells the user that something that was called sent has not gone through and won't any more, or that something has gone
   * through although a node had refused it. Resolves once the user has read it.
   */
  reportCorrection?: (correction: Correction) => Promise<void>;
}

/** Set by the app at start-up. */
export const transactionHooks: TransactionHooks = {};

const RELOAD_DELAY_MS = 2000;

/** Waits before the reload, as the indexers know a confirmed transaction only a moment later. */
export function reloadBalancesSoon(...addresses: string[]): void {
  const { reloadBalances } = transactionHooks;
  if (reloadBalances) setTimeout(() => reloadBalances([...new Set(addresses)]), RELOAD_DELAY_MS);
}
