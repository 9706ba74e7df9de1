import type { AccountState, WalletStore } from './types';

export const noBalance = { balance: undefined, balanceLastUpdated: 0 };
export const noMultiNetworkBalance = {
  multiNetworkBalance: undefined,
  multiNetworkBalanceLastUpdated: 0,
};

/** What an account shows of the current network before anything was loaded. */
const nothingOfNetwork = {
  ...noBalance,
  balanceError: null,
  isBalanceLoading: false,
  isBackgroundRefreshing: false,
  recentTransactions: [],
  isTransactionsLoading: false,
  transactionsError: null,
  transactionsPagination: { hasMore: true, isLoadingMore: false },
  historyOutcome: undefined,
} satisfies Partial<AccountState>;

export const newAccountState: AccountState = Object.freeze({
  ...nothingOfNetwork,
  ...noMultiNetworkBalance,
  assetHistories: {},
  ilumoName: null,
  isIlumoLoading: false,
  isMultiNetworkBalanceLoading: false,
  isMultiNetworkBalanceRefreshing: false,
  multiNetworkBalanceError: null,
  hasAskedNetworks: false,
});

/** What readers get for an account that the store doesn't know. */
export const emptyAccountState: AccountState = Object.freeze({
  ...newAccountState,
  transactionsPagination: undefined,
});

type States = Pick<WalletStore, 'accountStates'>;
type Change = Partial<AccountState> | ((entry: AccountState) => Partial<AccountState>);

export function accountStateOf({ accountStates }: States, accountId?: string): AccountState {
  return (accountId !== undefined && accountStates[accountId]) || emptyAccountState;
}

/** A change of one account's entry, made on the entry current at the moment of the write. */
export function changeAccountState(accountId: string, change: Change) {
  return ({ accountStates }: States): States => {
    const entry = accountStates[accountId] ?? newAccountState;
    const changes = typeof change === 'function' ? change(entry) : change;
    return { accountStates: { ...accountStates, [accountId]: { ...entry, ...changes } } };
  };
}

export function changeAllAccountStates(changes: Partial<AccountState>) {
  return ({ accountStates }: States): States => ({
    accountStates: Object.fromEntries(
      Object.entries(accountStates).map(([id, entry]) => [id, { ...entry, ...changes }]),
    ),
  });
}

/** Another network is current now: what was shown is not this one's. */
export const forgetNetwork = changeAllAccountStates(nothingOfNetwork);
