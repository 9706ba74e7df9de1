/*
 * Clears balances for one account or for all, and switches the shown network. The persistent
 * entries go first and the store follows, so a failed removal leaves the shown balances alone.
 * `logResult` wraps the clearing actions and turns their errors into log lines.
 */
import {
  changeAccountState,
  changeAllAccountStates,
  clearNetworkState,
  noBalance,
  noMultiNetworkBalance,
} from '@/stores/wallet/accountState';
import {
  getMultiNetworkCacheKey,
  multiNetworkBalances,
  singleNetworkBalances,
} from '@/stores/wallet/balances/balanceCaches';
import type { BalanceCacheActions, GetWallet, SetWallet } from '@/stores/wallet/types';

/** Clears balances, both in the store and in the persistent caches. */
export function balanceCacheActions(set: SetWallet, get: GetWallet): BalanceCacheActions {
  // The returned promise doesn't reject when `clear` fails, so callers may leave it unawaited, as
  // `deleteAccount` does.
  async function logResult(what: string, scope: string, clear: () => Promise<void>) {
    try {
      await clear();
      console.log(`[WalletStore] Cleared ${what}${scope}`);
    } catch (error) {
      console.error(`[WalletStore] Failed to clear ${what}:`, error);
    }
  }
  const scopeOf = (accountId?: string) => (accountId ? ` for ${accountId}` : ' (all)');
  // `changeAccountState` can also create a state, as it does for a new account. The check stops a
  // clear that ends after a deletion from bringing the account back.
  const changeIfKnown: typeof changeAccountState = (accountId, change) => (state) =>
    state.accountStates[accountId] ? changeAccountState(accountId, change)(state) : state;

  return {
    clearSingleNetworkCache: (accountId) =>
      logResult('single-network cache', scopeOf(accountId), async () => {
        if (accountId) {
          // Matches the account's entries on all networks. The separator matters: `a1_single_`
          // doesn't match a key of account `a12`.
          await singleNetworkBalances.remove((key) => key.startsWith(`${accountId}_single_`));
          set(changeIfKnown(accountId, noBalance));
        } else {
          await singleNetworkBalances.clear();
          set(changeAllAccountStates({ ...noBalance, isBalanceLoading: false }));
        }
      }),
    clearMultiNetworkCache: (accountId) =>
      logResult('multi-network cache', scopeOf(accountId), async () => {
        if (accountId) {
          await multiNetworkBalances.remove((key) => key === getMultiNetworkCacheKey(accountId));
          set(changeIfKnown(accountId, noMultiNetworkBalance));
        } else {
          await multiNetworkBalances.clear();
        }
      }),
    clearAllBalanceCache: () =>
      logResult('all balance cache', '', async () => {
        // The store is changed only once both caches are cleared; if either fails, the shown
        // balances stay.
        await Promise.all([singleNetworkBalances.clear(), multiNetworkBalances.clear()]);
        set(changeAllAccountStates({ ...noBalance, ...noMultiNetworkBalance }));
      }),

    showNetwork: (networkId) => {
      // Choosing the shown network again keeps what is loaded. Otherwise the id and the cleared
      // state change together, so data of the former network never appears under the new one.
      if (networkId !== get().networkId)
        set((state) => ({ networkId, ...clearNetworkState(state) }));
    },
  };
}
