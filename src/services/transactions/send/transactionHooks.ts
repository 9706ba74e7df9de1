interface TransactionHooks {
  /** Loads the balances of the wallet's accounts among these addresses afresh. */
  reloadBalances?: (addresses: string[]) => void;
}

/** What the rest of the app does about a transaction. Connected at start-up. */
export const transactionHooks: TransactionHooks = {};

const RELOAD_DELAY = 2000;

/** The indexers need a moment to see what a node has just confirmed. */
export function reloadBalancesSoon(...addresses: string[]): void {
  const { reloadBalances } = transactionHooks;
  if (reloadBalances) setTimeout(() => reloadBalances([...new Set(addresses)]), RELOAD_DELAY);
}
