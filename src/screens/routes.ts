import type { NavigatorScreenParams } from '@react-navigation/native';
import type { AccountRecord } from '../services/accounts/types';
import type { NetworkId } from '../services/network/networks';
import type { NFTCollection, NFTToken } from '../services/nft/types';
import type { RemoteSignerRequest } from '../services/signer/protocol';
import type { SigningResult } from '../services/transactions/types';
import type { ScannedAccount } from '../services/accountImport/types';
import type { SerializedTransaction } from './history/transactionRoute';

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
  fee?: string;
  qrResult?: string;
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
  /** Not a success, but perhaps sent all the same: the network did not answer. */
  isOutcomeUnknown?: boolean;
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
  account?: AccountRecord;
  title?: string;
  networkId?: string;
  chainId?: string;
  callbackId?: string;
  onSuccess?: (result: SigningResult) => Promise<void>;
  onReject?: () => Promise<void>;
}

export interface SecuritySetupParams {
  source?: 'create' | 'mnemonic' | 'qr' | 'watch' | 'ledger' | 'restore';
  mnemonic?: string;
  accounts?: ScannedAccount[];
  accountLabel?: string;
}

interface FirstRunParams {
  /** The way to a first account, which ends in the security set-up. */
  isOnboarding?: boolean;
}

type SendRoutes = {
  Send: SendRouteParams | undefined;
  TransactionConfirmation: TransactionConfirmationRouteParams;
  TransactionResult: TransactionResultRouteParams;
};

export type HomeStackParamList = SendRoutes & {
  HomeMain: undefined;
  /** An asset on both networks. */
  MultiNetworkAsset: AssetRouteParams;
  /** An asset on one network. */
  AssetDetail: AssetRouteParams;
  TransactionHistory: undefined;
  TransactionDetail: TransactionDetailRouteParams;
  WebView: { url: string; title: string };
  UniversalTransactionSigning: UniversalTransactionSigningRouteParams;
  Receive: { assetName?: string; assetId?: number; accountId?: string } | undefined;
};

export type NFTStackParamList = SendRoutes & {
  NFTMain: undefined;
  NFTDetail: { nft: NFTToken };
  CollectionDetail: { collection: NFTCollection };
};

/** What the air-gapped signer does with a scanned request, wherever it was scanned. */
type RequestSigningRoutes = {
  SignRequestScanner: undefined;
  RemoteSignerTransactionReview: { request: RemoteSignerRequest };
  SignatureDisplay: { request: RemoteSignerRequest };
};

/** The "Home" tab of a phone in signer mode. */
export type AirgapStackParamList = RequestSigningRoutes & {
  AirgapHome: undefined;
  ExportAccounts: undefined;
  CreateAccount: undefined;
  MnemonicImport: FirstRunParams | undefined;
  LedgerAccountImport: FirstRunParams | undefined;
};

export type SettingsStackParamList = {
  SettingsMain: undefined;
  SecuritySettings: undefined;
  ShowRecoveryPhrase: { accountAddress?: string } | undefined;
  AboutScreen: undefined;
  ChangePin: undefined;
  CreateAccount: undefined;
  MnemonicImport: FirstRunParams | undefined;
  AddWatchAccount: FirstRunParams | undefined;
  WebView: { url: string; title: string };
  RemoteSignerSettings: undefined;
  ExportAccounts: undefined;
  ImportRemoteSigner: undefined;
};

export type MainTabParamList = {
  Home: NavigatorScreenParams<HomeStackParamList | AirgapStackParamList> | undefined;
  Discover: undefined;
  NFTs: NavigatorScreenParams<NFTStackParamList> | undefined;
  Settings: NavigatorScreenParams<SettingsStackParamList> | undefined;
};

export type RootStackParamList = RequestSigningRoutes & {
  Onboarding: undefined;
  CreateWallet: undefined;
  SecuritySetup: SecuritySetupParams | undefined;
  MnemonicImport: FirstRunParams | undefined;
  LedgerAccountImport: FirstRunParams | undefined;
  AddWatchAccount: FirstRunParams | undefined;
  Main: NavigatorScreenParams<MainTabParamList> | undefined;
  UniversalTransactionSigning: UniversalTransactionSigningRouteParams;
};

/** Every route by its name: a request is served by the nearest navigator that has the name. */
export type AnyRouteParamList = RootStackParamList &
  MainTabParamList &
  HomeStackParamList &
  NFTStackParamList &
  AirgapStackParamList &
  SettingsStackParamList;
