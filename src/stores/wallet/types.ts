import type {
  AccountRecord,
  AccountType,
  WalletRecord,
  WalletSettings,
} from '../../services/accounts/types';
import type { Arc200TokenMetadata } from '../../services/network/lodanTypes';
import type {
  AccountBalance,
  MultiNetworkBalance,
  NameInfo,
  TokenMapping,
  TransactionRecord,
} from '../../services/network/types';
import type { AssetFilterSettings } from './assetFilterStorage';

export type ViewMode = 'multi-network' | 'single-network';
export type AssetNetworkFilter = 'all' | 'zun' | 'algorand';

export interface HistoryPaging {
  nextToken?: string;
  hasMore: boolean;
  isLoadingMore: boolean;
}

/** The movements of one token of one account, kept apart from the account's own history. */
export interface AssetHistory extends HistoryPaging {
  transactions: TransactionRecord[];
  isLoading: boolean;
}

/** What the wallet knows of one account at the moment. Times are ms since the epoch, 0 = never. */
export interface AccountState {
  /** Message of the last failed load of a balance or history. */
  lastError: string | null;
  /** On the current network, never of another. */
  balance?: AccountBalance;
  /** No balance is shown yet, or the reload was asked for. */
  isBalanceLoading: boolean;
  /** A stale balance stays on screen while it is loaded again. */
  isBackgroundRefreshing: boolean;
  /** When the load of the shown balance began. */
  balanceLastUpdated: number;
  /** The account's history on the current network; one token's is in `assetHistories`. */
  recentTransactions: TransactionRecord[];
  isTransactionsLoading: boolean;
  transactionsPagination?: HistoryPaging;
  /** By `assetHistoryKey`; read it with `useAssetHistory`. */
  assetHistories: Record<string, AssetHistory>;
  ilumoName: NameInfo | null;
  isIlumoLoading: boolean;
  multiNetworkBalance?: MultiNetworkBalance;
  isMultiNetworkBalanceLoading: boolean;
  multiNetworkBalanceLastUpdated: number;
}

export interface WalletState {
  /** The wallet as last read from the account service, with the changes that are on their way there. */
  wallet: WalletRecord | null;
  /** `initialize` has ended at least once, whatever its outcome. */
  isInitialized: boolean;
  /** `initialize` runs, or an account is being added or deleted. */
  isLoading: boolean;
  lastError: string | null;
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

export interface CreateAccountRequest {
  label?: string;
  color?: string;
}

export interface ImportAccountRequest extends CreateAccountRequest {
  mnemonic?: string;
  privateKey?: string;
}

export interface WatchAccountRequest {
  address: string;
  label?: string;
  notes?: string;
}

export interface RekeyedAccountRequest {
  originalAddress: string;
  authAddress: string;
  canSign?: boolean;
  label?: string;
  rekeyedFrom?: string;
}

export interface RemoteSignerAccountRequest extends CreateAccountRequest {
  address: string;
  publicKey: string;
  signerDeviceId: string;
  signerDeviceName: string;
}

/** Failures reach the caller unchanged, and their message stays in the store's `lastError`. */
export interface AccountActions {
  /** Reads the stored wallet and shows the last known balances; never fails. */
  initialize(): Promise<void>;
  /** `initialize`, for whoever changed the stored wallet through the account service. */
  refresh(): Promise<void>;
  createAccount(request: CreateAccountRequest): Promise<AccountRecord>;
  importAccount(request: ImportAccountRequest): Promise<AccountRecord>;
  addWatchAccount(request: WatchAccountRequest): Promise<AccountRecord>;
  detectRekeyedAccount(request: RekeyedAccountRequest): Promise<AccountRecord>;
  addRemoteSignerAccount(request: RemoteSignerAccountRequest): Promise<AccountRecord>;
  deleteAccount(accountId: string): Promise<void>;
  setActiveAccount(accountId: string): Promise<void>;
  /** Shows the new name at once and takes it back when it can't be stored. */
  updateAccountLabel(accountId: string, label: string): Promise<void>;
  updateAccountColor(accountId: string, color: string): Promise<void>;
  toggleAccountVisibility(accountId: string): Promise<void>;
  updateWalletSettings(settings: Partial<WalletSettings>): Promise<void>;
  showAccountSelector(): void;
  hideAccountSelector(): void;
  showAddAccountModal(type?: AccountType): void;
  hideAddAccountModal(): void;
  clearError(): void;
  clearAccountError(accountId: string): void;
}

/** Loads never fail to their callers: the account's `lastError` tells. */
export interface BalanceActions {
  /** Does nothing while the balance is at most 30 s old, unless forced. */
  loadAccountBalance(accountId: string, force?: boolean): Promise<void>;
  refreshAllBalances(): Promise<void>;
  loadMultiNetworkBalance(accountId: string, force?: boolean): Promise<void>;
  /** Fails when the mappings can't be loaded. */
  loadTokenMappings(force?: boolean): Promise<void>;
  refreshTokenMappings(): Promise<void>;
  clearSingleNetworkCache(accountId?: string): Promise<void>;
  clearMultiNetworkCache(accountId?: string): Promise<void>;
  clearAllBalanceCache(): Promise<void>;
}

/** None of these fails to its caller. */
export interface HistoryActions {
  /** The account's 50 newest rows, without ARC-200 transfers. */
  loadAccountTransactions(accountId: string): Promise<void>;
  /** The first page of everything the account did. */
  loadAllTransactions(accountId: string): Promise<void>;
  loadMoreTransactions(accountId: string): Promise<void>;
  /** The first page of one token's movements, for `useAssetHistory`. */
  loadAssetTransactions(accountId: string, assetId: number, isArc200?: boolean): Promise<void>;
  loadMoreAssetTransactions(accountId: string, assetId: number, isArc200?: boolean): Promise<void>;
}

/** None of these fails to its caller. */
export interface NameActions {
  loadIlumoName(accountId: string): Promise<void>;
  loadIlumoNamesBatch(accountIds: string[]): Promise<void>;
  refreshAllIlumoNames(): Promise<void>;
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
  BalanceActions &
  HistoryActions &
  NameActions &
  AssetListActions;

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
  readonly lastUpdated: number;
}
