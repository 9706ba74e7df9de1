import type { Transaction } from 'algosdk';

import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { LedgerSigningWatch } from '@/services/secure/ledgerSigning';
import type { Signer } from '@/services/secure/signers';
import type { SendOutcome } from './send/outcome';

/** "zun" is the native coin of either network. */
export type TransferAssetType = 'zun' | 'asa' | 'arc200' | 'arc72';

export interface TransactionRequest {
  from: string;
  to: string;
  /** Base units of the asset sent; 0 for an NFT and for a message. */
  amount: bigint;
  /** ASA id; absent or 0 for the native coin. */
  assetId?: number;
  assetType?: TransferAssetType;
  /** Application id of an ARC-200 or ARC-72 contract. */
  contractId?: number;
  /** ARC-72 token id. 0 is a token. */
  tokenId?: bigint;
  note?: string;
  /** The active network when absent. */
  networkId?: NetworkId;
  /** Base units of the network's coin that the user was shown as the cost besides the amount. */
  maxCost?: bigint;
}

export interface SingleTransaction {
  txn: Transaction;
  txnBytes: Uint8Array;
  transactions?: undefined;
}

export interface TransactionGroup {
  /** In group order; two or more carry a common group id. */
  transactions: Transaction[];
  txnBytes: Uint8Array[];
  /** The group starts with a payment of the contract's minimum balance. */
  needsMbrPayment: boolean;
}

export type BuiltTransaction = SingleTransaction | TransactionGroup;

/** Base units of the native coin; `total` is what leaves the sender's native balance. */
export interface TransactionCostEstimate {
  fee: bigint;
  total: bigint;
}

/** What moving a contract's token costs, in base units of the native coin. */
export interface ContractTransferEstimate {
  fee: bigint;
  /** The payment of the contract's minimum balance, or 0. */
  mbrAmount: bigint;
  total: bigint;
  needsMbrPayment: boolean;
}

export interface RekeyInput {
  fromAddress: string;
  rekeyToAddress: string;
  note?: string;
  networkId?: NetworkId;
}

export type RekeyReverseInput = Omit<RekeyInput, 'rekeyToAddress'>;

export type TransferRequestType =
  'zun_transfer' | 'asa_transfer' | 'arc200_transfer' | 'arc72_transfer';

export type SigningRequestType =
  | TransferRequestType
  | 'rekey'
  | 'rekey_reverse'
  | 'batch_transaction'
  | 'walletconnect_batch'
  | 'keyreg'
  | 'appl';

export interface RekeyParams {
  fromAddress: string;
  /** Required for "rekey", absent for "rekey_reverse". */
  rekeyToAddress?: string;
  note?: string;
  networkId?: NetworkId;
}

/** One entry of an application's signing request. */
export interface WalletConnectTransaction {
  /** Base64 of an encoded transaction, normally unsigned. */
  txn: string;
  /** Who is expected to sign; an empty list means "do not sign this one". */
  signers?: string[];
  authAddr?: string;
}

export interface WalletConnectParams {
  transactions: WalletConnectTransaction[];
  /** The one account that signs, and only what it sends itself. */
  accountAddress: string;
  /** The same entries already decoded; used only when it covers all of them. */
  decodedTransactions?: (Transaction | undefined)[];
}

export interface KeyregParams {
  address: string;
  voteKey?: Uint8Array;
  selectionKey?: Uint8Array;
  stateProofKey?: Uint8Array;
  voteFirst?: number | bigint;
  voteLast?: number | bigint;
  voteKeyDilution?: number | bigint;
  nonParticipation: boolean;
  /** Flat fee in base units; absent or 0 leaves the node's suggestion. */
  fee?: number | bigint;
  note?: string;
  networkId?: NetworkId;
}

export interface ApplParams {
  senderAddress: string;
  appId: number;
  appArgs?: Uint8Array[];
  foreignApps?: number[];
  foreignAssets?: number[];
  accounts?: string[];
  boxes?: { appIndex: number; name: Uint8Array }[];
  /** Flat fee in base units; absent or 0 leaves the node's suggestion. */
  fee?: number | bigint;
  note?: string;
  networkId?: NetworkId;
}

/** What a screen hands to the signing modal: a type, the account, and the type's own parameters. */
export interface SigningRequest {
  type: SigningRequestType;
  account: AccountRecord;
  /** Used where the parameter record names no network. */
  networkId?: NetworkId;
  /** Written by the signing controller once the user has entered it, never by a screen. */
  pin?: string;
  /** Who signs, as the signing controller has asked before it asked for the PIN. */
  signer?: Promise<Signer>;
  transferParams?: TransactionRequest;
  rekeyParams?: RekeyParams;
  walletConnectParams?: WalletConnectParams;
  keyregParams?: KeyregParams;
  applParams?: ApplParams;
  /** Base units that the user was shown as the fee, where `keyregParams` or `applParams` name none. */
  maxCost?: bigint;
}

export interface SigningCallbacks extends LedgerSigningWatch {
  /**
   * Comes when nobody waits any longer: before anything was submitted it ends the request, and afterwards the work
   * goes on without them.
   */
  signal?: AbortSignal;
  /** Has the phone sign that holds the account's key. Without it such an account can't sign. */
  signRemotely?: (transactions: readonly Transaction[], signer: Signer) => Promise<Uint8Array[]>;
  onAuthStart?: () => void;
  onAuthSuccess?: () => void;
  onSigningStart?: () => void;
  /** Awaited before a new transaction is submitted; when it fails, nothing is. */
  onTransactionId?: (transactionId: string) => Promise<void> | void;
  onNetworkSubmit?: () => void;
  onNetworkConfirmed?: (transactionId: string) => void;
  onError?: (error: Error) => void;
  /** Last, exactly once. */
  onComplete?: (result: SigningResult) => void;
}

export interface SigningResult {
  success: boolean;
  /** Set when the request was sent now. */
  transactionId?: string;
  /** Set, with or without success, once a transaction of this request was submitted. */
  outcome?: SendOutcome;
  /** Base64, in the order of the request's entries. */
  signedTransactions?: string[];
  error?: Error;
}
