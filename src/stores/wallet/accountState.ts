import type { AccountState, WalletStore } from './types';

export const noBalance = { balance: undefined, balanceLastUpdated: 0 };
export const noMultiNetworkBalance = {
  multiNetworkBalance: undefined,
  multiNetworkBalanceLastUpdated: 0,
};

/** The part of an account's state that belongs to the current network, before anything was loaded. */
const noNetworkState = {
  ...noBalance,
  balanceError: null,
  isBalanceLoading: false,
  isBackgroundRefreshing: false,
} satisfies Partial<AccountState>;

/** Also returned for accounts that are not in the store. */
export const newAccountState: AccountState = Object.freeze({
  ...noNetworkState,
  ...noMultiNetworkBalance,
  histories: {},
  ilumoName: null,
  isIlumoLoading: false,
  isMultiNetworkBalanceLoading: false,
  isMultiNetworkBalanceRefreshing: false,
  multiNetworkBalanceError: null,
  hasLoadedNetworks: false,
  control: {},
});

type States = Pick<WalletStore, 'accountStates'>;
type Change = Partial<AccountState> | ((entry: AccountState) => Partial<AccountState>);

export function accountStateOf({ accountStates }: States, accountId?: string): AccountState {
  return (accountId !== undefined && accountStates[accountId]) || newAccountState;
}

/** For `set`: changes one account's entry. */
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

/** For `set`, when another network becomes the current one. */
export const clearNetworkState = changeAllAccountStates(noNetworkState);
