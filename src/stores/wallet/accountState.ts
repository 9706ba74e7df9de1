import type { AccountState, WalletStore } from './types';

export function newAccountState(): AccountState {
  return {
    lastError: null,
    isBalanceLoading: false,
    isBackgroundRefreshing: false,
    balanceLastUpdated: 0,
    recentTransactions: [],
    isTransactionsLoading: false,
    transactionsPagination: { hasMore: true, isLoadingMore: false },
    assetHistories: {},
    ilumoName: null,
    isIlumoLoading: false,
    isMultiNetworkBalanceLoading: false,
    multiNetworkBalanceLastUpdated: 0,
  };
}

/** What readers get for an account that the store doesn't know. */
export const emptyAccountState: AccountState = Object.freeze({
  ...newAccountState(),
  transactionsPagination: undefined,
});

export function accountStateOf(
  { accountStates }: Pick<WalletStore, 'accountStates'>,
  accountId: string | undefined,
): AccountState {
  return (accountId !== undefined && accountStates[accountId]) || emptyAccountState;
}

type Change = Partial<AccountState> | ((entry: AccountState) => Partial<AccountState>);

/** A change of one account's entry, made on the entry current at the moment of the write. */
export function changeAccountState(accountId: string, change: Change) {
  return ({ accountStates }: WalletStore): Pick<WalletStore, 'accountStates'> => {
    const entry = accountStates[accountId] ?? newAccountState();
    const changes = typeof change === 'function' ? change(entry) : change;
    return { accountStates: { ...accountStates, [accountId]: { ...entry, ...changes } } };
  };
}
