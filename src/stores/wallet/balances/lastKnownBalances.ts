import type { NetworkId } from '@/services/network/networks';
import { newAccountState } from '@/stores/wallet/accountState';
import {
  getMultiNetworkCacheKey,
  getSingleNetworkCacheKey,
  multiNetworkBalances,
  singleNetworkBalances,
} from './balanceCaches';
import type { AccountState, SetWallet, ViewMode } from '@/stores/wallet/types';

/** The network is named last: another can have become current while the balances were read. */
type LastKnown = (accountId: string, networkId: NetworkId) => Partial<AccountState>;

/** What the view mode shows of each account, as it was when it was last loaded. */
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

/** Shows the last known balances wherever nothing newer is held. */
export async function showLastKnownBalances(viewMode: ViewMode, set: SetWallet): Promise<void> {
  const lastKnown = await lastKnownBalances(viewMode);
  set((state) => {
    const accountStates = { ...state.accountStates };
    for (const { id } of state.wallet?.accounts ?? []) {
      const entry = accountStates[id] ?? newAccountState;
      const known = lastKnown(id, state.networkId);
      if (isNewer(known, entry)) accountStates[id] = { ...entry, ...known };
    }
    return { accountStates };
  });
}

function isNewer(known: Partial<AccountState>, held: AccountState): boolean {
  return known.balance
    ? !held.balance || known.balanceLastUpdated! > held.balanceLastUpdated
    : !!known.multiNetworkBalance &&
        (!held.multiNetworkBalance ||
          known.multiNetworkBalanceLastUpdated! > held.multiNetworkBalanceLastUpdated);
}
