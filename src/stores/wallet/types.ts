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
  /** Among rows older than this time, further pages have more to tell. */
  completeSince?: number;
  /** Up to when each of the servers' lists is known. Absent until a first page was read. */
  knownUntil?: readonly number[];
  nextToken?: string;
  hasMore: boolean;
  isLoadingMore: boolean;
}

export type LoadState = 'running' | 'done' | 'failed';

/** How the last load ended. Absent before the first: an empty list then says nothing yet. */
export type LoadOutcome = 'loaded' | 'failed';

/** The movements of one token of one account, kept apart from the account's own history. */
export interface AssetHistory extends HistoryPaging {
  transactions: TransactionRecord[];
  isLoading: boolean;
  outcome?: LoadOutcome;
}

/** What the wallet knows of one account at the moment. Times are ms since the epoch, 0 = never. */
export interface AccountState {
  /** On the current network, never of another. */
  balance?: AccountBalance;
  /** No balance is shown yet, or the reload was asked for. */
  isBalanceLoading: boolean;
  /** A stale balance stays on screen while it is loaded again. */
  isBackgroundRefreshing: boolean;
  /** When the load of the shown balance began. */
  balanceLastUpdated: number;
  /** Why the last load failed, if it did. */
  balanceError: string | null;
  /** The account's history on the current network; one token's is in `assetHistories`. */
  recentTransactions: TransactionRecord[];
  isTransactionsLoading: boolean;
  transactionsError: string | null;
  transactionsPagination?: HistoryPaging;
  /** Of the whole history, not of the recent rows alone. */
  historyOutcome?: LoadOutcome;
  /** By network and token; read one with `useAssetHistory`. */
  assetHistories: Record<string, AssetHistory>;
  ilumoName: NameInfo | null;
  isIlumoLoading: boolean;
  /** While services are slow it holds what has answered. */
  multiNetworkBalance?: MultiNetworkBalance;
  /** As the fields of the same names above, of the balance on both networks. */
  isMultiNetworkBalanceLoading: boolean;
  isMultiNetworkBalanceRefreshing: boolean;
  multiNetworkBalanceLastUpdated: number;
  multiNetworkBalanceError: string | null;
  /** A load of it has ended in this run, whichever way. What is shown before is only what was last known. */
  hasAskedNetworks: boolean;
}

export interface WalletState {
  /** The wallet as last read from the account service, with the changes that are on their way there. */
  wallet: WalletRecord | null;
  /** `initialize` has ended at least once, whatever its outcome. */
  isInitialized: boolean;
  /** `initialize` runs, or an account is being added or deleted. */
  isLoading: boolean;
  lastError: string | null;
  /** The network whose balances and histories the accounts show. The network store sets it. */
  networkId: NetworkId;
  /** By account id. Entries are replaced when they change and keep their identity otherwise. */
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

/** Failures reach the caller unchanged, and their message stays in the store's `lastError`. */
export interface AccountActions {
  /** Reads the stored wallet and shows the last known balances; never fails. */
  initialize(): Promise<void>;
  /** `initialize`, for whoever changed the stored wallet through the account service. */
  refresh(): Promise<void>;
  createAccount(request: CreateStandardAccountParams): Promise<AccountRecord>;
  importAccount(request: ImportStandardAccountParams): Promise<AccountRecord>;
  addWatchAccount(request: AddWatchAccountParams): Promise<AccountRecord>;
  detectRekeyedAccount(request: DetectRekeyedAccountParams): Promise<AccountRecord>;
  addRemoteSignerAccount(request: AddRemoteSignerAccountParams): Promise<AccountRecord>;
  deleteAccount(accountId: string): Promise<void>;
  setActiveAccount(accountId: string): Promise<void>;
}

/** Shown at once and taken back when they can't be stored; the failure reaches the caller. */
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

/** The loads never fail to their callers: the account's `balanceError` tells. */
export interface BalanceActions {
  /** Does nothing while the balance is at most 30 s old, unless forced. */
  loadAccountBalance(accountId: string, force?: boolean): Promise<void>;
  refreshAllBalances(): Promise<void>;
  /** What all accounts had when last asked, wherever nothing newer is shown. Asks no network. */
  showLastKnownBalances(): Promise<void>;
}

/** The load never fails to its caller: the account's `multiNetworkBalanceError` tells. */
export interface MergedBalanceActions {
  /** Asks again only after a few seconds, unless forced. */
  loadMultiNetworkBalance(accountId: string, force?: boolean): Promise<void>;
  /** Fails when the mappings can't be loaded. */
  loadTokenMappings(force?: boolean): Promise<void>;
  refreshTokenMappings(): Promise<void>;
}

export interface ForgettingActions {
  clearSingleNetworkCache(accountId?: string): Promise<void>;
  clearMultiNetworkCache(accountId?: string): Promise<void>;
  clearAllBalanceCache(): Promise<void>;
  /** Another network becomes the current one: nothing of the last one may stay under its name. */
  showNetwork(networkId: NetworkId): void;
}

/** None of these fails to its caller. */
export interface HistoryActions {
  /** The account's 50 newest rows, without ARC-200 transfers, until the whole history is there. */
  loadAccountTransactions(accountId: string): Promise<void>;
  /** The first page of everything the account did. */
  loadAllTransactions(accountId: string): Promise<void>;
  loadMoreTransactions(accountId: string): Promise<void>;
}

/** None of these fails to its caller. The network is the current one when none is named. */
export interface AssetHistoryActions {
  /** The first page of one token's movements, for `useAssetHistory`. */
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

/** None of these fails to its caller. */
export interface NameActions {
  loadIlumoName(accountId: string): Promise<void>;
  loadIlumoNamesBatch(accountIds: string[]): Promise<void>;
  refreshAllIlumoNames(): Promise<void>;
}

export interface TokenMetadataActions {
  /** Never fails to its caller. */
  loadTokenMetadata(contractIds: number[]): Promise<void>;
  getTokenMetadata(contractId: number): Arc200TokenMetadata | null;
}

/** The setters show the new value at once; one that can't be stored is only logged. */
export interface AssetListActions {
  setAssetSortBy(sortBy: AssetFilterSettings['sortBy']): Promise<void>;
  setAssetSortOrder(sortOrder: AssetFilterSettings['sortOrder']): Promise<void>;
  setAssetFilterBalanceThreshold(threshold: number | null): Promise<void>;
  setAssetFilterValueThreshold(threshold: number | null): Promise<void>;
  setAssetNativeTokensFirst(nativeTokensFirst: boolean): Promise<void>;
  loadAssetFilterSettings(): Promise<void>;
  /** Fails, and changes nothing, when the stored settings can't be removed. */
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
  ForgettingActions &
  HistoryActions &
  AssetHistoryActions &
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
  /** A balance stays on screen while it is loaded again. */
  readonly isRefreshing: boolean;
  readonly hasAskedNetworks: boolean;
  readonly lastUpdated: number;
  readonly error: string | null;
}
