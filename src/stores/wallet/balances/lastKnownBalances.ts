import type { NetworkId } from '@/services/network/networks';
import { newAccountState } from '@/stores/wallet/accountState';
import {
  getMultiNetworkCacheKey,
  getSingleNetworkCacheKey,
  multiNetworkBalances,
  singleNetworkBalances,
} from './balanceCaches';
import type { AccountState, SetWallet, ViewMode } from '@/stores/wallet/types';

/** Takes the network as a parameter, as another one can have become current while the caches were read. */
type LastKnown = (accountId: string, networkId: NetworkId) => Partial<AccountState>;

/** Reads the cached balances of the view mode. The returned function looks up those of one account. */
export async function lastKnownBalances(viewMode: ViewMode): Promise<LastKnown> {
  if (viewMode === 'single-network') {
    const entryOf = await singleNetworkBalances.load();
    return (accountId, networkId) => {
      const entry = entryOf(getSingleNetworkCacheKey(accountId, networkId));
      if (entry?.networkId !== networkId) return {};
      return { balance: entry.balance, balanceLastUpdated: entry.lastUpdated };
    };
  }
  const entryOf = await multiNetworkBalances.load();
  return (accountId) => {
    const entry = entryOf(getMultiNetworkCacheKey(accountId));
    if (!entry) return {};
    return {
      multiNetworkBalance: entry.balance,
      multiNetworkBalanceLastUpdated: entry.lastUpdated,
    };
  };
}

/** Shows the cached balances, except where the store has newer ones. */
export async function showLastKnownBalances(viewMode: ViewMode, set: SetWallet): Promise<void> {
  const lastKnown = await lastKnownBalances(viewMode);
  set((state) => {
    const accountStates = { ...state.accountStates };
    for (const { id } of state.wallet?.accounts ?? []) {
      accountStates[id] = withLastKnown(accountStates[id], lastKnown(id, state.networkId));
    }
    return { accountStates };
  });
}

/** Adds the cached balances to an account's state, unless it has newer ones. */
export const withLastKnown = (
  current: AccountState = newAccountState,
  cached: Partial<AccountState>,
): AccountState => (isNewer(cached, current) ? { ...current, ...cached } : current);

function isNewer(cached: Partial<AccountState>, current: AccountState): boolean {
  return cached.balance
    ? !current.balance || cached.balanceLastUpdated! > current.balanceLastUpdated
    : !!cached.multiNetworkBalance &&
        (!current.multiNetworkBalance ||
          cached.multiNetworkBalanceLastUpdated! > current.multiNetworkBalanceLastUpdated);
}
