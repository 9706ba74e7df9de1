import {
  changeAccountState,
  changeAllAccountStates,
  forgetNetwork,
  noBalance,
  noMultiNetworkBalance,
} from '@/stores/wallet/accountState';
import {
  getMultiNetworkCacheKey,
  multiNetworkBalances,
  singleNetworkBalances,
} from '@/stores/wallet/balances/balanceCaches';
import type { ForgettingActions, GetWallet, SetWallet } from '@/stores/wallet/types';

/** Lets go of balances, both those on screen and those kept for the next start. */
export function forgettingActions(set: SetWallet, get: GetWallet): ForgettingActions {
  async function clearing(what: string, scope: string, clear: () => Promise<void>) {
    try {
      await clear();
      console.log(`[WalletStore] Cleared ${what}${scope}`);
    } catch (error) {
      console.error(`[WalletStore] Failed to clear ${what}:`, error);
    }
  }
  const scopeOf = (accountId?: string) => (accountId ? ` for ${accountId}` : ' (all)');
  const changeIfHeld: typeof changeAccountState = (accountId, change) => (state) =>
    state.accountStates[accountId] ? changeAccountState(accountId, change)(state) : state;

  return {
    clearSingleNetworkCache: (accountId) =>
      clearing('single-network cache', scopeOf(accountId), async () => {
        if (accountId) {
          await singleNetworkBalances.remove((key) => key.startsWith(`${accountId}_single_`));
          set(changeIfHeld(accountId, noBalance));
        } else {
          await singleNetworkBalances.clear();
          set(changeAllAccountStates({ ...noBalance, isBalanceLoading: false }));
        }
      }),
    clearMultiNetworkCache: (accountId) =>
      clearing('multi-network cache', scopeOf(accountId), async () => {
        if (accountId) {
          await multiNetworkBalances.remove((key) => key === getMultiNetworkCacheKey(accountId));
          set(changeIfHeld(accountId, noMultiNetworkBalance));
        } else {
          await multiNetworkBalances.clear();
        }
      }),
    clearAllBalanceCache: () =>
      clearing('all balance cache', '', async () => {
        await Promise.all([singleNetworkBalances.clear(), multiNetworkBalances.clear()]);
        set(changeAllAccountStates({ ...noBalance, ...noMultiNetworkBalance }));
      }),

    showNetwork: (networkId) => {
      if (networkId !== get().networkId) set((state) => ({ networkId, ...forgetNetwork(state) }));
    },
  };
}
