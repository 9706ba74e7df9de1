import type { SignedTransaction, Transaction } from 'algosdk';

export interface Account {
  balance: bigint;
  /** Who signs for the account when it is not the account itself */
  authAddress?: string;
  participation?: Participation;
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

/** An application. Its code is one of the devnet's own contracts, found by `contract`. */
export interface App {
  id: number;
  creator: string;
  /** The application's own account */
  address: string;
  contract: string;
  createdRound: number;
}

export type StateValue = bigint | Uint8Array;

/** What an application keeps in an account that opted in */
export interface LocalState {
  optedInRound: number;
  values: Readonly<Record<string, StateValue>>;
}

/** What a transaction did beyond what it says itself. */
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
  /** Absent for transactions of the devnet's own making, which nobody signs */
  signed?: SignedTransaction;
  effects: Effects;
  round: number;
  /** Seconds since the epoch */
  timestamp: number;
  /** Position within its round */
  offset: number;
}
