import type { StoreApi } from 'zustand';

import type {
  AddRemoteSignerAccountParams,
  AddWatchAccountParams,
  CreateStandardAccountParams,
  DetectRekeyedAccountParams,
  ImportStandardAccountParams,
} from '@/services/accounts/params';
import type {
  AccountRecord,
  AccountType,
  WalletRecord,
  WalletSettings,
} from '@/services/model/types';
import type { Arc200TokenMetadata } from '@/services/network/api/lodanTypes';
import type { NetworkId } from '@/services/network/networks';
import type { Control } from '@/services/secure/signers';
import type {
  AccountBalance,
  MultiNetworkBalance,
  NameInfo,
  TokenMapping,
  TransactionRecord,
} from '@/services/network/types';
import type { AssetFilterSettings } from './assetList/assetFilterStorage';

export type ViewMode = 'multi-network' | 'single-network';
export type AssetNetworkFilter = 'all' | 'zun' | 'algorand';

export interface HistoryPaging {
  /** Further pages can only have rows that are older than this time. */
  completeSince?: number;
  /** The time of the newest known row of each server's list. Undefined until the first page is loaded. */
  knownUntil?: readonly number[];
  nextToken?: string;
  hasMore: boolean;
  isLoadingMore: boolean;
}

export type LoadState = 'running' | 'done' | 'failed';

/** The result of the last load. Undefined before the first, when an empty list may just not be loaded yet. */
export type LoadOutcome = 'loaded' | 'failed';

/** The transactions of an account, or of one of its tokens, on one network. */
export interface History extends HistoryPaging {
  transactions: readonly TransactionRecord[];
  /** The newest transactions may still be missing. */
  isLoading: boolean;
  outcome?: LoadOutcome;
}

/** The state of one account. Times are in ms since the epoch, and 0 means never. */
export interface AccountState {
  /** The coins on the current network. The list of assets is empty: only `multiNetworkBalance` has them. */
  balance?: AccountBalance;
  /** True while the first balance is loading, or a forced reload is running. */
  isBalanceLoading: boolean;
  /** True while a stale balance is shown and reloaded. */
  isBackgroundRefreshing: boolean;
  /** When the request for `balance` was sent. */
  balanceLastUpdated: number;
  /** The error message if the last load failed. */
  balanceError: string | null;
  /** Of each network and of single tokens. Read them with `useAccountHistory` and `useAssetHistory`. */
  histories: Record<string, History>;
  ilumoName: NameInfo | null;
  isIlumoLoading: boolean;
  /** The balance on both networks. Incomplete until all services have responded. */
  multiNetworkBalance?: MultiNetworkBalance;
  isMultiNetworkBalanceLoading: boolean;
  isMultiNetworkBalanceRefreshing: boolean;
  multiNetworkBalanceLastUpdated: number;
  multiNetworkBalanceError: string | null;
  /** Whether `multiNetworkBalance` has been loaded since the start, or failed to load. Before, it comes from the cache. */
  hasLoadedNetworks: boolean;
  /** Whether this wallet signs for the account, for each network where that is known. Its record only describes one. */
  control: Readonly<Partial<Record<NetworkId, Control>>>;
}

export interface WalletState {
  /** The stored wallet, including changes that are still being stored. */
  wallet: WalletRecord | null;
  /** `initialize` has finished or failed at least once. */
  isInitialized: boolean;
  /** True during `initialize`, and while an account is added or deleted. */
  isLoading: boolean;
  lastError: string | null;
  /** The current network, set by the network store. */
  networkId: NetworkId;
  /** By account id. */
  accountStates: Record<string, AccountState>;
  tokenMetadataCache: Record<number, Arc200TokenMetadata>;
  pendingTokenRequests: ReadonlySet<number>;
  viewMode: ViewMode;
  assetNetworkFilter: AssetNetworkFilter;
  tokenMappings: TokenMapping[];
  isTokenMappingsLoading: boolean;
  assetSortBy: AssetFilterSettings['sortBy'];
  assetSortOrder: AssetFilterSettings['sortOrder'];
  assetFilterBalanceThreshold: number | null;
  assetFilterValueThreshold: number | null;
  assetNativeTokensFirst: boolean;
  isAccountSelectorVisible: boolean;
  isAddAccountModalVisible: boolean;
  selectedAccountType: AccountType | null;
}

/** If an action fails, it rejects and sets `lastError`. */
export interface AccountActions {
  /** Reads the stored wallet and shows the cached balances. Never rejects. */
  initialize(): Promise<void>;
  /** The same as `initialize`. Call it after changing the stored wallet through the account service. */
  refresh(): Promise<void>;
  createAccount(request: CreateStandardAccountParams): Promise<AccountRecord>;
  importAccount(request: ImportStandardAccountParams): Promise<AccountRecord>;
  addWatchAccount(request: AddWatchAccountParams): Promise<AccountRecord>;
  detectRekeyedAccount(request: DetectRekeyedAccountParams): Promise<AccountRecord>;
  addRemoteSignerAccount(request: AddRemoteSignerAccountParams): Promise<AccountRecord>;
  deleteAccount(accountId: string): Promise<void>;
  /**
   * `onStored` is called before the screens render with the other account, which takes long on slow phones. They wait for
   * the promise that it returns.
   */
  setActiveAccount(accountId: string, onStored?: () => Promise<void>): Promise<void>;
}

/** The changes are shown at once. If they can't be stored, they are undone and the action rejects. */
export interface AccountEditActions {
  updateAccountLabel(accountId: string, label: string): Promise<void>;
  updateAccountColor(accountId: string, color: string): Promise<void>;
  toggleAccountVisibility(accountId: string): Promise<void>;
  updateWalletSettings(settings: Partial<WalletSettings>): Promise<void>;
}

export interface PickerActions {
  showAccountSelector(): void;
  hideAccountSelector(): void;
  showAddAccountModal(type?: AccountType): void;
  hideAddAccountModal(): void;
  clearError(): void;
  clearAccountError(accountId: string): void;
}

/** These never reject. Failures are reported in the account's `balanceError`. */
export interface BalanceActions {
  /** Does nothing while the balance is at most 30 s old, unless forced. */
  loadAccountBalance(accountId: string, force?: boolean): Promise<void>;
  refreshAllBalances(): Promise<void>;
  /** Shows the cached balances of all accounts, except where newer ones are shown. */
  showLastKnownBalances(): Promise<void>;
}

export interface MergedBalanceActions {
  /**
   * Does nothing within a few seconds after the last load, unless forced. Never rejects: failures are reported in the
   * account's `multiNetworkBalanceError`.
   */
  loadMultiNetworkBalance(accountId: string, force?: boolean): Promise<void>;
  /** Rejects when the mappings can't be loaded. */
  loadTokenMappings(force?: boolean): Promise<void>;
  refreshTokenMappings(): Promise<void>;
}

export interface BalanceCacheActions {
  clearSingleNetworkCache(accountId?: string): Promise<void>;
  clearMultiNetworkCache(accountId?: string): Promise<void>;
  clearAllBalanceCache(): Promise<void>;
  /** Changes the current network and clears the balances of the previous one. */
  showNetwork(networkId: NetworkId): void;
}

/** These never reject. The default network is the current one. */
export interface HistoryActions {
  /** Loads the newest rows, without ARC-200 transfers. Does nothing once `loadAllTransactions` has loaded them. */
  loadAccountTransactions(accountId: string): Promise<void>;
  /** Loads the first page of the complete history, for `useAccountHistory`. */
  loadAllTransactions(accountId: string, networkId?: NetworkId): Promise<void>;
  loadMoreTransactions(accountId: string, networkId?: NetworkId): Promise<void>;
  /** Loads the first page of a token's history, for `useAssetHistory`. */
  loadAssetTransactions(
    accountId: string,
    assetId: number,
    isArc200?: boolean,
    networkId?: NetworkId,
  ): Promise<void>;
  loadMoreAssetTransactions(
    accountId: string,
    assetId: number,
    isArc200?: boolean,
    networkId?: NetworkId,
  ): Promise<void>;
}

/** These never reject. */
export interface NameActions {
  loadIlumoName(accountId: string): Promise<void>;
  loadIlumoNamesBatch(accountIds: string[]): Promise<void>;
  refreshAllIlumoNames(): Promise<void>;
}

export interface TokenMetadataActions {
  /** Never rejects. */
  loadTokenMetadata(contractIds: number[]): Promise<void>;
  getTokenMetadata(contractId: number): Arc200TokenMetadata | null;
}

/** The setters never reject. A value that can't be stored applies until the app is closed. */
export interface AssetListActions {
  setAssetSortBy(sortBy: AssetFilterSettings['sortBy']): Promise<void>;
  setAssetSortOrder(sortOrder: AssetFilterSettings['sortOrder']): Promise<void>;
  setAssetFilterBalanceThreshold(threshold: number | null): Promise<void>;
  setAssetFilterValueThreshold(threshold: number | null): Promise<void>;
  setAssetNativeTokensFirst(nativeTokensFirst: boolean): Promise<void>;
  loadAssetFilterSettings(): Promise<void>;
  /** Rejects without a change when the stored settings can't be removed. */
  resetAssetFilterSettings(): Promise<void>;
  setAssetNetworkFilter(filter: AssetNetworkFilter): Promise<void>;
  setViewMode(viewMode: ViewMode): Promise<void>;
  toggleViewMode(): Promise<void>;
}

export type WalletStore = WalletState &
  AccountActions &
  AccountEditActions &
  PickerActions &
  BalanceActions &
  MergedBalanceActions &
  BalanceCacheActions &
  HistoryActions &
  NameActions &
  TokenMetadataActions &
  AssetListActions;

export type SetWallet = StoreApi<WalletStore>['setState'];
export type GetWallet = StoreApi<WalletStore>['getState'];

export interface BalanceView {
  readonly balance?: AccountBalance;
  readonly isLoading: boolean;
  readonly isBackgroundRefreshing: boolean;
  readonly error: string | null;
  readonly reload: () => Promise<void>;
}

export interface IlumoNameView {
  readonly nameInfo: NameInfo | null;
  readonly isLoading: boolean;
  readonly reload: () => Promise<void>;
}

export interface MultiNetworkBalanceView {
  readonly balance?: MultiNetworkBalance;
  readonly isLoading: boolean;
  /** True while a balance is shown and reloaded. */
  readonly isRefreshing: boolean;
  readonly hasLoadedNetworks: boolean;
  readonly lastUpdated: number;
  readonly error: string | null;
}
