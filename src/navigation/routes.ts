import type { SerializableClaimableItem } from '@/services/claims/claimableItem';
import type {
  AppCallRouteParams,
  AppInfoRouteParams,
  ScanningForm,
  KeyregRouteParams,
} from '@/services/deeplink/types';
import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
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
  /** The asset id as text, from a payment link. Takes precedence over `assetId`. */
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
  /** Whether the label is a friend's name. */
  isFriend?: boolean;
  fee?: string;
  qrResult?: string;
  /**
   * `link`: a link, or a code that has opened the form. `scan`: a code that was scanned in the form. Both ask before they
   * replace what the user has entered. Parameters from other screens start a new payment.
   */
  source?: 'link' | 'scan';
}

export interface AssetRouteParams {
  assetName: string;
  /** 0 for a network's coin, the ASA id, or an ARC-200 token's contract id. */
  assetId: number;
  accountId: string;
  /** Identifies the asset's family: the same token on both networks. */
  mappingId?: string;
  /** Needed because both networks may use the same id. Default: the current network. */
  networkId?: NetworkId;
}

export interface ReceiveRouteParams {
  assetName?: string;
  /** Default: the current network's coin. */
  asset?: { assetId: number; networkId: NetworkId; withTwins?: boolean };
}

/** The asset to sell. Default network: the Zun network. */
export type SwapRouteParams = Partial<Omit<AssetRouteParams, 'mappingId'>>;

export interface AccountInfoRouteParams {
  /** Default: the active account. */
  address?: string;
}

export interface TransactionDetailRouteParams {
  transaction: SerializedTransaction;
  /** What the balance guards of its group have cost, in base units. They have no rows in the history. */
  guardFee?: string;
  /** Shown after the amount. */
  assetName: string;
  assetId: number;
  /** The account in whose history the transaction was opened. */
  accountAddress: string;
  decimals?: number;
  /** Default: the current network. */
  networkId?: NetworkId;
}

export interface TransactionConfirmationRouteParams {
  recipient: string;
  recipientName?: string;
  /** In whole tokens, as typed. */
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
  /** A warning of the payment form, to be repeated. */
  notice?: string;
}

export interface TransactionResultRouteParams {
  isSuccess: boolean;
  /** Undefined when nothing was submitted. */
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
  /** Indexes in `transactions` that stay unsigned although the account is their sender. */
  doNotSign?: number[];
  /**
   * The wallet itself has ended the group with transactions that hold it to what it promises, and has tested them. This
   * is what the account had of the bought token before.
   */
  guardedBalance?: { tokenId: number; amount: string };
  /** The wallet itself has built the group, to claim tokens that others allow the account to take. */
  isClaim?: boolean;
  account?: AccountRecord;
  title?: string;
  networkId?: string;
  chainId?: string;
  callbackId?: string;
  /** Names the app or person who asks for the signature. */
  subtitle?: string;
  /** What the transactions don't tell, for example a bad price. Stands with their risks. */
  warning?: string;
  /** Identifies the dApp's request that this screen answers. */
  requestKey?: string;
  onSuccess?: (result: SigningResult) => Promise<void>;
  onReject?: () => Promise<void>;
}

export interface SecuritySetupParams {
  source?: 'create' | 'mnemonic' | 'qr' | 'watch' | 'ledger';
  /** The key under which the account's recovery phrase is kept in memory. */
  secretId?: string;
  accounts?: ScannedAccount[];
  accountLabel?: string;
  /** Whether to go back afterwards, for screens that need a PIN to continue. */
  returnsToCaller?: boolean;
}

interface OnboardingParams {
  /** Whether this is the first account, after which the security set-up follows. */
  isOnboarding?: boolean;
}

/** Opens a screen of a nested navigator. */
interface NestedRoute {
  screen: keyof RouteParamList;
  params?: object;
  /** False keeps the stack's first screen below, even if that stack was never shown. */
  initial?: boolean;
  /** Goes back to the screen if it is open already. */
  pop?: boolean;
}

export type TabParamList = {
  Home: NestedRoute | undefined;
  Friends: NestedRoute | undefined;
  Discover: undefined;
  NFTs: NestedRoute | undefined;
  Settings: NestedRoute | undefined;
};

/** The screens of all stacks. `rootScreens` and `tabScreens` in `app/` define which stacks contain them. */
export type ScreenParamList = {
  Main: NestedRoute | undefined;

  // Adding accounts
  Onboarding: undefined;
  CreateWallet: undefined;
  CreateAccount: undefined;
  MnemonicImport: OnboardingParams | undefined;
  AddWatchAccount: OnboardingParams | undefined;
  LedgerAccountImport: OnboardingParams | undefined;
  QRAccountImport: undefined;
  AccountImportPreview: { accounts: ScannedAccount[]; source: 'qr' };
  SecuritySetup: SecuritySetupParams | undefined;

  // Assets and history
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

  // Payments
  Send: SendRouteParams | undefined;
  Receive: ReceiveRouteParams | undefined;
  Swap: SwapRouteParams | undefined;
  /** Parameters are set right after a claim, when the service still lists the claimed tokens. */
  ClaimableTokens: { pendingRefresh?: boolean; claimedItemIds?: string[] } | undefined;
  ClaimToken: { claimableItem: SerializableClaimableItem };
  ClaimAllConfirmation: { items: SerializableClaimableItem[] };
  TransactionConfirmation: TransactionConfirmationRouteParams;
  TransactionResult: TransactionResultRouteParams;
  UniversalTransactionSigning: UniversalTransactionSigningRouteParams;

  // Other apps and links
  /** Contains parameters if a payment form has opened it, which then receives the scanned recipient. */
  QRScanner: ScanningForm | undefined;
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
  /** Only the presence of `uri` matters. Leave out its query, which contains a key. */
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
    /** Called with the signed transactions, validated and in the request's order. */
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
  RestoreWallet: OnboardingParams | undefined;
  AboutScreen: undefined;
};

/** All routes. The nearest navigator that has a route of the given name handles it. */
export type RouteParamList = ScreenParamList & TabParamList;
