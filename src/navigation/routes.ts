import type { SerializableClaimableItem } from '@/services/claims/claimableItem';
import type {
  AppCallRouteParams,
  AppInfoRouteParams,
  KeyregRouteParams,
} from '@/services/deeplink/types';
import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { SendOutcome } from '@/services/transactions/send/outcome';
import type { NFTCollection, NFTToken } from '@/services/nft/types';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import type { SigningResult } from '@/services/transactions/types';
import type { ScannedAccount } from '@/services/accountImport/types';
import type {
  WalletConnectProposalEvent,
  WalletConnectRequestEvent,
  WalletConnectV1SessionRequest,
} from '@/services/walletconnect/types';
import type { SerializedTransaction } from './transactionRoute';

export type TransferKind = 'zun' | 'asa' | 'arc200' | 'arc72';

export interface SendRouteParams {
  networkId?: NetworkId;
  /** 0 for the native coin, the ASA id, or an ARC-200 token's contract id. */
  assetId?: number;
  /** Decimal digits, from a payment link; takes precedence over `assetId`. */
  asset?: string;
  assetName?: string;
  mappingId?: string;
  accountId?: string;
  nftToken?: NFTToken;
  recipient?: string;
  /** Base units. */
  amount?: string;
  note?: string;
  isXnote?: boolean;
  label?: string;
  /** The label is a friend's name. */
  isFriend?: boolean;
  fee?: string;
  qrResult?: string;
  /** A payment of its own, such as a link's: the form starts empty, also on a screen that is open. */
  startsAnew?: boolean;
  /** A link's payment: it replaces what somebody has typed only when they say so. */
  isFromOutside?: boolean;
}

export interface AssetRouteParams {
  assetName: string;
  /** 0 for a network's coin, the ASA id, or an ARC-200 token's contract id. */
  assetId: number;
  accountId: string;
  /** The family of twins that the asset belongs to. */
  mappingId?: string;
  /** Ids repeat across the networks. Absent: the current one. */
  networkId?: NetworkId;
}

/** The asset is what is paid with; without a network, the Zun network. */
export type SwapRouteParams = Partial<Omit<AssetRouteParams, 'mappingId'>>;

export interface AccountInfoRouteParams {
  /** Absent: the active account. */
  address?: string;
}

export interface TransactionDetailRouteParams {
  transaction: SerializedTransaction;
  /** Written after the amount. */
  assetName: string;
  assetId: number;
  /** Whose history showed the transaction. */
  accountAddress: string;
  decimals?: number;
  /** Absent: the current one. */
  networkId?: NetworkId;
}

export interface TransactionConfirmationRouteParams {
  recipient: string;
  recipientName?: string;
  /** Whole units, as typed. */
  amount: string;
  assetSymbol: string;
  assetId?: number;
  assetType: TransferKind;
  contractId?: number;
  tokenId?: string;
  assetDecimals: number;
  note?: string;
  estimatedFee: number;
  fromAccount: AccountRecord;
  nftToken?: NFTToken;
  networkId?: NetworkId;
  assetImageUrl?: string;
  mappingId?: string;
}

export interface TransactionResultRouteParams {
  isSuccess: boolean;
  /** Absent when nothing was submitted. */
  outcome?: SendOutcome;
  transactionId?: string;
  errorMessage?: string;
  recipient: string;
  recipientName?: string;
  amount: string;
  assetSymbol: string;
  assetId?: number;
  assetType?: TransferKind;
  contractId?: number;
  tokenId?: string;
  fee: number;
  networkId?: NetworkId;
  homeRoute?: 'HomeMain' | 'NFTMain';
}

export interface UniversalTransactionSigningRouteParams {
  /** Base64 of each transaction's canonical encoding. */
  transactions: string[];
  /** Places in `transactions` that stay unsigned although the account is their sender. */
  doNotSign?: number[];
  account?: AccountRecord;
  title?: string;
  networkId?: string;
  chainId?: string;
  callbackId?: string;
  /** Who asks. */
  subtitle?: string;
  /** Of the dApp's request that the screen stands for. */
  requestKey?: string;
  onSuccess?: (result: SigningResult) => Promise<void>;
  onReject?: () => Promise<void>;
}

export interface SecuritySetupParams {
  source?: 'create' | 'mnemonic' | 'qr' | 'watch' | 'ledger' | 'restore';
  /** Under which the account's recovery phrase is held in memory. */
  secretId?: string;
  accounts?: ScannedAccount[];
  accountLabel?: string;
  /** For a screen that needs a PIN before it can go on, and holds no secret yet. */
  returnsToOpener?: boolean;
}

interface FirstRunParams {
  /** The way to a first account, which ends in the security set-up. */
  isOnboarding?: boolean;
}

/** A route of the navigator inside another route. */
interface Nested {
  screen: keyof RouteParamList;
  params?: object;
  /** False puts it on top of the stack's first screen, also when that stack was never shown. */
  initial?: boolean;
  /** Goes back to it when it is open already. */
  pop?: boolean;
}

export type TabParamList = {
  Home: Nested | undefined;
  Friends: Nested | undefined;
  Discover: undefined;
  NFTs: Nested | undefined;
  Settings: Nested | undefined;
};

/** The screens of all stacks; `rootScreens` and `tabScreens` in `app/` say which stacks have each. */
export type ScreenParamList = {
  Main: Nested | undefined;

  // Ways to an account
  Onboarding: undefined;
  CreateWallet: undefined;
  CreateAccount: undefined;
  MnemonicImport: FirstRunParams | undefined;
  AddWatchAccount: FirstRunParams | undefined;
  LedgerAccountImport: FirstRunParams | undefined;
  QRAccountImport: undefined;
  AccountImportPreview: { accounts: ScannedAccount[]; source: 'qr' };
  SecuritySetup: SecuritySetupParams | undefined;

  // What an account owns
  HomeMain: undefined;
  /** An asset on both networks. */
  MultiNetworkAsset: AssetRouteParams;
  /** An asset on one network. */
  AssetDetail: AssetRouteParams;
  TransactionHistory: undefined;
  TransactionDetail: TransactionDetailRouteParams;
  AccountInfo: AccountInfoRouteParams | undefined;
  NFTMain: undefined;
  NFTDetail: { nft: NFTToken };
  CollectionDetail: { collection: NFTCollection };

  // Moving it
  Send: SendRouteParams | undefined;
  Receive: { assetName?: string; assetId?: number; accountId?: string } | undefined;
  Swap: SwapRouteParams | undefined;
  /** With parameters right after a claim, which the list has yet to hear of. */
  ClaimableTokens: { pendingRefresh?: boolean; claimedItemIds?: string[] } | undefined;
  ClaimToken: { claimableItem: SerializableClaimableItem };
  ClaimAllConfirmation: { items: SerializableClaimableItem[] };
  TransactionConfirmation: TransactionConfirmationRouteParams;
  TransactionResult: TransactionResultRouteParams;
  UniversalTransactionSigning: UniversalTransactionSigningRouteParams;

  // Other apps and links
  /** `tab` has the form that is to get a scanned address. */
  QRScanner: { tab: 'Home' | 'NFTs' } | undefined;
  KeyregConfirm: KeyregRouteParams;
  AppCallConfirm: AppCallRouteParams;
  AppInfoModal: AppInfoRouteParams;
  WebView: { url: string; title: string };
  WalletConnectSessionProposal:
    | {
        proposal?: WalletConnectProposalEvent;
        version?: 1;
        sessionRequest?: WalletConnectV1SessionRequest;
      }
    | undefined;
  WalletConnectTransactionRequest: { requestEvent: WalletConnectRequestEvent; requestKey: string };
  WalletConnectSessions: undefined;
  /** Only whether `uri` is there counts: leave out its query, which holds a key. */
  WalletConnectPairing: { uri?: string } | undefined;
  WalletConnectError: { error?: string } | undefined;

  // Friends and messages
  FriendsList: undefined;
  AddFriend: { initialQuery?: string } | undefined;
  AccountSearch: undefined;
  FriendProfile: { ilumoName: string };
  MyProfile: undefined;
  MessagesInbox: undefined;
  NewMessage: undefined;
  Chat: { friendAddress: string; friendIlumoName?: string };

  // The air-gapped signer
  AirgapHome: undefined;
  SignRequestScanner: undefined;
  RemoteSignerTransactionReview: { request: RemoteSignerRequest };
  SignatureDisplay: { request: RemoteSignerRequest };
  SignRequestDisplay: {
    request: RemoteSignerRequest;
    /** With the signed transactions, checked and in the request's order. */
    onComplete?: (signed: Uint8Array[]) => void;
  };
  SignatureScanner: { requestId: string };
  ImportFromOnlineWallet: undefined;
  RekeyAccount: { accountId: string };
  RemoteSignerSettings: undefined;
  ExportAccounts: undefined;
  ImportRemoteSigner: undefined;

  // Settings
  SettingsMain: undefined;
  SecuritySettings: undefined;
  ChangePin: undefined;
  ShowRecoveryPhrase: { accountAddress?: string } | undefined;
  NotificationSettings: undefined;
  ExperimentalFeatures: undefined;
  BackupWallet: undefined;
  RestoreWallet: FirstRunParams | undefined;
  AboutScreen: undefined;
};

/** Every route by its name: a request is served by the nearest navigator that has the name. */
export type RouteParamList = ScreenParamList & TabParamList;
