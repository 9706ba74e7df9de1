import { hasOwnKey, ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord, type WalletRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { newAccountState } from './accountState';
import type {
  AccountState,
  BalanceActions,
  BalanceView,
  IlumoNameView,
  MultiNetworkBalanceView,
  NameActions,
} from './types';

type Reloads = Pick<BalanceActions, 'loadAccountBalance'> & Pick<NameActions, 'loadIlumoName'>;

/**
 * Parts of an account's state for screens. A view keeps its identity while its fields are the same, so that a component
 * that shows a balance doesn't render again when the history changes.
 */
export function accountViews(actions: () => Reloads) {
  const caches: (() => void)[] = [];

  function perAccount<View extends object>(build: (entry: AccountState, id: string) => View) {
    const views = new Map<string, { entry: AccountState; view: View }>();
    caches.push(() => views.clear());
    return (entry: AccountState, accountId: string): View => {
      const last = views.get(accountId);
      if (last?.entry === entry) return last.view;
      const built = build(entry, accountId);
      const view = last && sameFields(last.view, built) ? last.view : Object.freeze(built);
      views.set(accountId, { entry, view });
      return view;
    };
  }

  function reloadPerAccount(reload: (accountId: string) => Promise<void>) {
    const reloads = new Map<string, () => Promise<void>>();
    caches.push(() => reloads.clear());
    return (accountId: string) => {
      const known = reloads.get(accountId) ?? (() => reload(accountId));
      reloads.set(accountId, known);
      return known;
    };
  }

  const reloadBalance = reloadPerAccount((id) => actions().loadAccountBalance(id));
  const reloadName = reloadPerAccount((id) => actions().loadIlumoName(id));

  return {
    balance: perAccount<BalanceView>((entry, accountId) => ({
      balance: entry.balance,
      isLoading: entry.isBalanceLoading,
      isBackgroundRefreshing: entry.isBackgroundRefreshing,
      error: entry.balanceError,
      reload: reloadBalance(accountId),
    })),
    ilumoName: perAccount<IlumoNameView>((entry, accountId) => ({
      nameInfo: entry.ilumoName,
      isLoading: entry.isIlumoLoading,
      reload: reloadName(accountId),
    })),
    multiNetworkBalance: perAccount<MultiNetworkBalanceView>((entry) => ({
      balance: entry.multiNetworkBalance,
      isLoading: entry.isMultiNetworkBalanceLoading,
      isRefreshing: entry.isMultiNetworkBalanceRefreshing,
      hasLoadedNetworks: entry.hasLoadedNetworks,
      lastUpdated: entry.multiNetworkBalanceLastUpdated,
      error: entry.multiNetworkBalanceError,
    })),
    clear: () => caches.forEach((clear) => clear()),
  };
}

function sameFields<T extends object>(a: T, b: T): boolean {
  return (Object.keys(b) as (keyof T)[]).every((key) => Object.is(a[key], b[key]));
}

/** When `coinAmountOf` was last updated, or 0 if it is unknown. */
export function coinUpdatedAt(entry: AccountState, networkId: NetworkId): number {
  const isMerged = !!entry.multiNetworkBalance?.sourceNetworks.includes(networkId);
  return Math.max(entry.balanceLastUpdated, isMerged ? entry.multiNetworkBalanceLastUpdated : 0);
}

/** The account's balance of the network's coin, from whichever of the two balances is newer. */
export function coinAmountOf(entry: AccountState, networkId: NetworkId): bigint | undefined {
  const { balance, multiNetworkBalance: merged } = entry;
  const isMergedNewer =
    !!merged?.sourceNetworks.includes(networkId) &&
    entry.multiNetworkBalanceLastUpdated >= entry.balanceLastUpdated;
  const onNetwork = merged?.perNetworkAmounts[networkId];
  return isMergedNewer ? onNetwork : (balance?.amount ?? onNetwork);
}

/** For when no account is active. */
export const noBalanceView: BalanceView = Object.freeze({
  balance: newAccountState.balance,
  isLoading: false,
  isBackgroundRefreshing: false,
  error: null,
  reload: async () => {},
});

export interface DerivedAccounts {
  standard: AccountRecord[];
  watch: AccountRecord[];
  rekeyed: AccountRecord[];
  /** Accounts whose own key is on this phone or on a Ledger, even if they are rekeyed on the current network. */
  signable: AccountRecord[];
  /** Accounts whose own key is on this phone, even if they are rekeyed on the current network. */
  withKey: AccountRecord[];
}

const noAccounts: DerivedAccounts = {
  standard: [],
  watch: [],
  rekeyed: [],
  signable: [],
  withKey: [],
};
const derivedAccounts = new WeakMap<WalletRecord, DerivedAccounts>();

/** Groups the accounts by type, once for each wallet record. */
export function ensureDerivedAccountCaches(wallet: WalletRecord | null): DerivedAccounts {
  if (!wallet) return noAccounts;
  let derived = derivedAccounts.get(wallet);
  if (!derived) {
    const ofType = (...types: AccountType[]) =>
      wallet.accounts.filter(({ type }) => types.includes(type));
    derived = {
      standard: ofType(AccountType.STANDARD),
      watch: ofType(AccountType.WATCH),
      rekeyed: ofType(AccountType.REKEYED),
      signable: wallet.accounts.filter(
        (account) => hasOwnKey(account) || ownAccount(account).type === AccountType.LEDGER,
      ),
      withKey: wallet.accounts.filter(hasOwnKey),
    };
    derivedAccounts.set(wallet, derived);
  }
  return derived;
}
