import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import type { AccountRecord } from '@/services/model/types';
import { DEFAULT_NETWORK_ID, type NetworkId } from '@/services/network/networks';
import { accountEditActions } from './wallet/accounts/accountEdits';
import { accountActions } from './wallet/accounts/accounts';
import { accountStateOf } from './wallet/accountState';
import { historyActions } from './wallet/history/histories';
import { historyOfAsset, historyOn } from './wallet/history/historyState';
import { assetListActions } from './wallet/assetList/assetList';
import { balanceActions } from './wallet/balances/balances';
import { balanceCacheActions } from './wallet/accounts/clearBalanceCaches';
import { mergedBalanceActions } from './wallet/balances/mergedBalances';
import { nameActions } from './wallet/accounts/names';
import { pickerActions } from './wallet/pickers';
import { tokenMetadataActions } from './wallet/balances/tokenMetadata';
import {
  type AssetFilterSettings,
  DEFAULT_ASSET_FILTER_SETTINGS,
} from './wallet/assetList/assetFilterStorage';
import type { WalletState, WalletStore } from './wallet/types';
import {
  accountViews,
  coinAmountOf,
  coinUpdatedAt,
  ensureDerivedAccountCaches,
  noBalanceView,
} from './wallet/views';

const initialState: WalletState = {
  wallet: null,
  isInitialized: false,
  isLoading: false,
  lastError: null,
  networkId: DEFAULT_NETWORK_ID,
  accountStates: {},
  tokenMetadataCache: {},
  pendingTokenRequests: new Set(),
  viewMode: 'multi-network',
  assetNetworkFilter: 'all',
  tokenMappings: [],
  isTokenMappingsLoading: false,
  assetSortBy: DEFAULT_ASSET_FILTER_SETTINGS.sortBy,
  assetSortOrder: DEFAULT_ASSET_FILTER_SETTINGS.sortOrder,
  assetFilterBalanceThreshold: DEFAULT_ASSET_FILTER_SETTINGS.balanceThreshold,
  assetFilterValueThreshold: DEFAULT_ASSET_FILTER_SETTINGS.valueThreshold,
  assetNativeTokensFirst: DEFAULT_ASSET_FILTER_SETTINGS.nativeTokensFirst,
  isAccountSelectorVisible: false,
  isAddAccountModalVisible: false,
  selectedAccountType: null,
};

/** The accounts with their balances, names and histories. Contains no secrets. */
export const useWalletStore = create<WalletStore>()((set, get) => ({
  ...initialState,
  ...accountActions(set, get),
  ...accountEditActions(set, get),
  ...pickerActions(set, get),
  ...balanceActions(set, get),
  ...mergedBalanceActions(set, get),
  ...balanceCacheActions(set, get),
  ...historyActions(set, get),
  ...nameActions(set, get),
  ...tokenMetadataActions(set, get),
  ...assetListActions(set, get),
}));

const views = accountViews(useWalletStore.getState);
const noAccounts: AccountRecord[] = [];

export function clearWalletUICache(): void {
  console.log('[WalletStore] Clearing UI caches');
  views.clear();
}

export const useActiveAccount = (): AccountRecord | null =>
  useWalletStore(
    ({ wallet }) => wallet?.accounts.find(({ id }) => id === wallet.activeAccountId) ?? null,
  );
export const useAccounts = () => useWalletStore(({ wallet }) => wallet?.accounts ?? noAccounts);
/** Otherwise nobody needs to be told which account something is about. */
export const useHasSeveralAccounts = () =>
  useWalletStore(({ wallet }) => (wallet?.accounts.length ?? 0) > 1);
export const useStandardAccounts = () =>
  useWalletStore(({ wallet }) => ensureDerivedAccountCaches(wallet).standard);
export const useWatchAccounts = () =>
  useWalletStore(({ wallet }) => ensureDerivedAccountCaches(wallet).watch);
export const useRekeyedAccounts = () =>
  useWalletStore(({ wallet }) => ensureDerivedAccountCaches(wallet).rekeyed);
export const useSignableAccounts = () =>
  useWalletStore(({ wallet }) => ensureDerivedAccountCaches(wallet).signable);
export const useAccountsWithKey = () =>
  useWalletStore(({ wallet }) => ensureDerivedAccountCaches(wallet).withKey);
export const useWalletSettings = () => useWalletStore(({ wallet }) => wallet?.settings);
export const useIsWalletInitialized = () => useWalletStore((state) => state.isInitialized);
export const useWalletError = () => useWalletStore((state) => state.lastError);

/** The whole state of one account. Components that need less of it render less often with one of the hooks below. */
export const useAccountState = (accountId: string | undefined) =>
  useWalletStore((state) => accountStateOf(state, accountId));
export const useAccountBalance = (accountId: string) =>
  useWalletStore((state) => views.balance(accountStateOf(state, accountId), accountId));
export const useActiveAccountBalance = () => {
  const accountId = useActiveAccount()?.id;
  return useWalletStore((state) =>
    accountId === undefined
      ? noBalanceView
      : views.balance(accountStateOf(state, accountId), accountId),
  );
};
/** The account's balance of the current network's coin, the same on all screens. */
export const useCoinAmount = (accountId: string | undefined) =>
  useWalletStore((state) => coinAmountOf(accountStateOf(state, accountId), state.networkId));
/** When `useCoinAmount` was last updated, or 0 if it is unknown. */
export const useCoinUpdatedAt = (accountId: string | undefined) =>
  useWalletStore((state) => coinUpdatedAt(accountStateOf(state, accountId), state.networkId));
/** Unlike `useCoinUpdatedAt`, doesn't render the component again after each reload. */
export const useIsCoinUpdatedBefore = (accountId: string, limit: number) =>
  useWalletStore(
    (state) => coinUpdatedAt(accountStateOf(state, accountId), state.networkId) < limit,
  );
/** On which networks this wallet signs for the account, as far as known. */
export const useControl = (accountId: string | undefined) =>
  useWalletStore((state) => accountStateOf(state, accountId).control);
export const useAccountIlumoName = (accountId: string) =>
  useWalletStore((state) => views.ilumoName(accountStateOf(state, accountId), accountId));
export const useMultiNetworkBalance = (accountId: string) =>
  useWalletStore((state) => views.multiNetworkBalance(accountStateOf(state, accountId), accountId));
/** The history on a network, as loaded by `loadAllTransactions`. */
export const useAccountHistory = (accountId: string, networkId: NetworkId) =>
  useWalletStore((state) => historyOn(networkId).read(accountStateOf(state, accountId)));
/** The history of one token, as loaded by `loadAssetTransactions`. The default network is the current one. */
export const useAssetHistory = (
  accountId: string,
  assetId: number,
  isArc200 = false,
  networkId?: NetworkId,
) =>
  useWalletStore((state) =>
    historyOfAsset(networkId ?? state.networkId, assetId, isArc200).read(
      accountStateOf(state, accountId),
    ),
  );
export const useRefreshAllBalances = () => useWalletStore((state) => state.refreshAllBalances);
export const useRefreshAllIlumoNames = () => useWalletStore((state) => state.refreshAllIlumoNames);

export const useViewMode = () => useWalletStore((state) => state.viewMode);
export const useIsMultiNetworkView = () => useViewMode() === 'multi-network';
export const useAssetNetworkFilter = () => useWalletStore((state) => state.assetNetworkFilter);
export const useTokenMappings = () => useWalletStore((state) => state.tokenMappings);
export const useAssetSortBy = () => useWalletStore((state) => state.assetSortBy);
export const useAssetSortOrder = () => useWalletStore((state) => state.assetSortOrder);
export const useAssetFilterBalanceThreshold = () =>
  useWalletStore((state) => state.assetFilterBalanceThreshold);
export const useAssetFilterValueThreshold = () =>
  useWalletStore((state) => state.assetFilterValueThreshold);
export const useAssetNativeTokensFirst = () =>
  useWalletStore((state) => state.assetNativeTokensFirst);
export const useAssetFilterSettings = (): AssetFilterSettings =>
  useWalletStore(
    useShallow((state) => ({
      sortBy: state.assetSortBy,
      sortOrder: state.assetSortOrder,
      balanceThreshold: state.assetFilterBalanceThreshold,
      valueThreshold: state.assetFilterValueThreshold,
      nativeTokensFirst: state.assetNativeTokensFirst,
    })),
  );
