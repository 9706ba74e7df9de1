import type { Transaction } from 'algosdk';

import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import type { LedgerSigningCallbacks } from '@/services/secure/ledgerSigning';
import type { Signer } from '@/services/secure/signers';
import type { SendOutcome } from './send/tell/outcome';

/** "zun" is the native coin of either network. */
export type TransferAssetType = 'zun' | 'asa' | 'arc200' | 'arc72';

export interface TransactionRequest {
  from: string;
  to: string;
  /** Base units of the asset; 0 for an NFT and for a message. */
  amount: bigint;
  /** ASA id; absent or 0 for the native coin. */
  assetId?: number;
  assetType?: TransferAssetType;
  /** Application id of an ARC-200 or ARC-72 contract. */
  contractId?: number;
  /** ARC-72 token id. 0 is a valid id. */
  tokenId?: bigint;
  note?: string;
  /** The active network when absent. */
  networkId?: NetworkId;
  /** The cost besides the amount that the user has seen, in base units of the network's coin. */
  maxCost?: bigint;
}

export interface SingleTransaction {
  txn: Transaction;
  txnBytes: Uint8Array;
  transactions?: undefined;
}

export interface TransactionGroup {
  /** In group order. Two or more have a common group id. */
  transactions: Transaction[];
  txnBytes: Uint8Array[];
  /** The group starts with a payment of the contract's minimum balance. */
  needsMbrPayment: boolean;
}

export type BuiltTransaction = SingleTransaction | TransactionGroup;

/** In base units of the native coin. `total` is everything that the sender's balance is reduced by. */
export interface TransactionCostEstimate {
  fee: bigint;
  total: bigint;
}

/** The cost of transferring an ARC-200 or ARC-72 token, in base units of the native coin. */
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
  /** The account that signs. It only signs transactions of which it is the sender. */
  accountAddress: string;
  /** The same entries, decoded. Ignored unless there is one for each entry. */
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
  /** Flat fee in base units. If absent or 0, the node's suggested fee is used. */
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
  /** Flat fee in base units. If absent or 0, the node's suggested fee is used. */
  fee?: number | bigint;
  note?: string;
  networkId?: NetworkId;
}

/** The input of the signing modal: a type, the account, and the parameters for this type. */
export interface SigningRequest {
  type: SigningRequestType;
  account: AccountRecord;
  /** Used if the parameters contain no network. */
  networkId?: NetworkId;
  /** Only set by the signing controller, after the user has entered it. */
  pin?: string;
  /** Set by the signing controller, which looks it up before it asks for the PIN. */
  signer?: Promise<Signer>;
  transferParams?: TransactionRequest;
  rekeyParams?: RekeyParams;
  walletConnectParams?: WalletConnectParams;
  keyregParams?: KeyregParams;
  applParams?: ApplParams;
  /** The fee that the user has seen, in base units, if `keyregParams` or `applParams` contain none. */
  maxCost?: bigint;
  /** For the user, if the outcome isn't clear at once: what is sent and to whom, for example "10 ZUN to bob.zun". */
  summary?: string;
  /** The id of an equal transaction that the user was told about and wants to make again. */
  repeats?: string;
}

export interface SigningCallbacks extends LedgerSigningCallbacks {
  /**
   * Aborted when the caller no longer waits. Before the submission this cancels the request; afterwards the work
   * continues in the background.
   */
  signal?: AbortSignal;
  /** Gets the signatures from the signer phone. Required for accounts whose key is there. */
  signRemotely?: (transactions: readonly Transaction[], signer: Signer) => Promise<Uint8Array[]>;
  onAuthStart?: () => void;
  onAuthSuccess?: () => void;
  onSigningStart?: () => void;
  /**
   * Awaited before a new transaction is submitted, which can be confirmed until the round `lastValid`. If it rejects, nothing
   * is submitted.
   */
  onTransactionId?: (transactionId: string, lastValid: number) => Promise<void> | void;
  onNetworkSubmit?: () => void;
  onNetworkConfirmed?: (transactionId: string) => void;
  onError?: (error: Error) => void;
  /** Called exactly once, after all others. */
  onComplete?: (result: SigningResult) => void;
}

export interface SigningResult {
  success: boolean;
  /** Only set if the transaction was sent now, and not earlier. */
  transactionId?: string;
  /** Set whenever a transaction of this request was submitted, now or earlier, even if it failed. */
  outcome?: SendOutcome;
  /** Base64, in the order of the request's entries. */
  signedTransactions?: string[];
  error?: Error;
}
