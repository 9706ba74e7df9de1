import type { SignedTransaction, Transaction } from 'algosdk';

export interface Account {
  balance: bigint;
  /** The account's signer, if it is rekeyed */
  authAddress?: string;
  participation?: Participation;
  /** Gets rewards for blocks, as it has paid for that when it went online */
  isIncentiveEligible?: boolean;
  createdRound: number;
}

export interface Participation {
  voteKey: Uint8Array;
  selectionKey: Uint8Array;
  stateProofKey?: Uint8Array;
  voteFirst: bigint;
  voteLast: bigint;
  voteKeyDilution: bigint;
}

export interface Asset {
  id: number;
  creator: string;
  total: bigint;
  decimals: number;
  defaultFrozen: boolean;
  name?: string;
  unitName?: string;
  url?: string;
  metadataHash?: Uint8Array;
  manager?: string;
  reserve?: string;
  freeze?: string;
  clawback?: string;
  createdRound: number;
}

export interface Holding {
  amount: bigint;
  frozen: boolean;
  optedInRound: number;
}

export interface App {
  id: number;
  creator: string;
  /** The application's own account */
  address: string;
  /** The name of its code in contracts/contracts.ts */
  contract: string;
  createdRound: number;
}

export type StateValue = bigint | Uint8Array;

/** An application's state in an account that has opted in */
export interface LocalState {
  optedInRound: number;
  values: Readonly<Record<string, StateValue>>;
}

/** The results of a transaction that are not in the transaction itself. */
export interface Effects {
  closeAmount?: bigint;
  assetCloseAmount?: bigint;
  createdAssetId?: number;
  createdAppId?: number;
  logs: Uint8Array[];
  inner: InnerTransaction[];
}

export interface InnerTransaction {
  txn: Transaction;
  effects: Effects;
}

export interface ConfirmedTransaction {
  id: string;
  txn: Transaction;
  /** Undefined for the devnet's own transactions, which are not signed */
  signed?: SignedTransaction;
  effects: Effects;
  round: number;
  /** Seconds since the epoch */
  timestamp: number;
  /** Position within its round */
  offset: number;
}
