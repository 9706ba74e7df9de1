import type { NetworkId } from './networks';

/** A network is healthy when both `isConnected` and `indexerHealth` are true. */
export interface NetworkStatus {
  /** Whether both the node and the indexer responded to the last check. */
  isConnected: boolean;
  /** Milliseconds since the epoch; 0 before the first check. */
  lastSync: number;
  /** The node's last round, or 0 when it did not respond. */
  algodHeight: number;
  indexerHealth: boolean;
  lodanHealth?: boolean;
  ilumoHealth?: boolean;
}

/** Whether an account is rekeyed on one network, and to which address. */
export interface RekeyInfo {
  isRekeyed: boolean;
  authAddress?: string;
  /** Milliseconds since the epoch. Only if the rekeying transaction is among the account's recent payments. */
  rekeyedAt?: number;
}

/** An asset or token that an account holds on one network. The native coin is in `AccountBalance.amount` instead. */
export interface AssetBalance {
  /** ASA id, or the contract id of an ARC-200 token. */
  assetId: number;
  /** Base units; ARC-200 amounts can exceed 64 bits. */
  amount: bigint;
  decimals: number;
  /**
   * Set when the asset's decimals could not be read. `decimals` is then 0 and must not be used: show neither an amount
   * in whole tokens nor a value, and refuse to send.
   */
  decimalsUnknown?: true;
  name?: string;
  unitName?: string;
  symbol?: string;
  imageUrl?: string;
  /** The USD price of one whole token (not the value of the holding), as decimal text. */
  usdValue?: string;
  /** From the Lodan API (1 is verified) or, on a merged row, from the token mapping. */
  verified?: boolean | number;
  assetType: 'asa' | 'arc200';
  contractId?: number;
  /** The account's minimum balance. Only on the row of a network's coin. */
  minBalance?: bigint;
}

/** The parts of a balance that could not be updated, although the node responded. */
export interface BalanceGaps {
  /** The Lodan API did not respond, or not with all rows: ARC-200 tokens are missing or outdated. */
  lacksTokens?: true;
  /** Set with `lacksTokens` if the account has more tokens than the wallet reads, so that a reload won't help. */
  hasMoreTokens?: true;
  /** A price service did not respond, or without the coin's price: prices are missing or outdated. */
  lacksPrices?: true;
  /** The decimals of some assets could not be read, so these assets count as worth nothing. */
  lacksDetails?: true;
  /** Something is missing without a last known value in its place, so a total is too small. */
  isIncomplete?: true;
}

/** What an account holds on one network. */
export interface AccountBalance extends BalanceGaps {
  address: string;
  /** Native coin in base units (6 decimals). */
  amount: bigint;
  minBalance: bigint;
  /** Assets in the node's order, then ARC-200 tokens. */
  assets: AssetBalance[];
  /** The USD price of one ZUN, or 0 when it is unknown. Only on the Zun network. */
  zunPrice?: number;
  /** The USD price of one ALGO, or 0 when it is unknown. Only on Algorand. */
  algoPrice?: number;
  rekeyInfo: RekeyInfo;
}

export type TransactionType =
  'payment' | 'asset-transfer' | 'asset-config' | 'application-call' | 'arc200-transfer';

/** One row of an account's history. */
export interface TransactionRecord {
  id: string;
  from: string;
  /** An address; for an application call "App <id>" or "App Call". */
  to: string;
  amount: bigint;
  fee: bigint;
  /** Milliseconds since the epoch. */
  timestamp: number;
  type: TransactionType;
  /** ASA id, or the contract id of an ARC-200 transfer. */
  assetId?: number;
  applicationId?: number;
  contractId?: number;
  isArc200?: boolean;
  /** Numbers the further ones of equal ARC-200 transfers in one transaction. */
  copy?: number;
  /** The account has given up the asset or, if it is the coin, closed itself with this transaction. */
  closes?: true;
  /**
   * One of several rows of the same transaction: a token transfer, what a contract has sent, or the remaining balance
   * that a closing transaction sends to its close-to address.
   */
  isPart?: true;
  /** The address to which the transaction rekeys the account. */
  rekeyTo?: string;
  /** The id of the transaction's group. */
  group?: string;
  /** The account has sent itself what it owns, and the group would have failed if it owned less. Nothing was moved. */
  isBalanceGuard?: true;
  note?: string;
  confirmedRound: number;
}

/** A page contains everything that one server's list has between these times (milliseconds since the epoch). */
export interface ReadSpan {
  /** The time of the oldest row that was read, or 0 at the end of the list. */
  since: number;
  /** The time of the newest row, or 0 without any. */
  until: number;
}

export interface TransactionHistoryPage {
  transactions: TransactionRecord[];
  nextToken?: string;
  hasMore: boolean;
  /** One for each server's list that the page combines. */
  spans: ReadSpan[];
}

/** There is another page if there is a `nextToken`. */
export type CombinedHistoryPage = Omit<TransactionHistoryPage, 'hasMore'>;

export interface FirstTransaction {
  timestamp: number;
  round: number;
  id: string;
}

/** An asset in the format of the node and the indexer. */
export interface AssetRecord {
  /** The asset's id. */
  index: number;
  params: {
    name?: string;
    'unit-name'?: string;
    total: bigint;
    decimals: number;
    creator: string;
  };
}

export interface AssetSearchPage {
  assets: AssetRecord[];
  nextToken?: string;
}

/** A token on one network that belongs to a `TokenMapping`. */
export interface MappedToken {
  networkId: NetworkId;
  /** ASA id, 0 for the native coin, or the contract id of an ARC-200 token. */
  assetId: number;
  symbol: string;
  decimals: number;
}

/** Twins: the same token on both networks, connected by the bridge. */
export interface TokenMapping {
  mappingId: string;
  /** Shown as both the name and the symbol of the merged token. */
  name: string;
  tokens: MappedToken[];
  verified: boolean;
  bridgeInfo?: { bridgeProvider: string; bridgeUrl: string };
  metadata?: { description?: string };
}

export interface SourceBalance {
  networkId: NetworkId;
  balance: AssetBalance;
}

/** A row of the merged asset list: either all twins of one token, or a single token. */
export interface MultiNetworkAssetBalance extends AssetBalance {
  /** Only on merged rows. */
  mappingId?: string;
  /** The holdings that the row combines. */
  sourceBalances: SourceBalance[];
  isMapped: boolean;
  /** The network of the first source. */
  primaryNetwork: NetworkId;
}

/** What an account holds on all networks. */
export interface MultiNetworkBalance extends Omit<BalanceGaps, 'isIncomplete'> {
  address: string;
  /** Highest USD value first. */
  assets: MultiNetworkAssetBalance[];
  /** The networks that responded. Rows of other networks show their last known balance. */
  sourceNetworks: NetworkId[];
  /** The networks whose balance is known only in part. */
  incompleteNetworks?: NetworkId[];
  /** Native coin in base units. */
  perNetworkAmounts: Partial<Record<NetworkId, bigint>>;
  /** USD price of one whole native coin, where known. */
  perNetworkPrices: Partial<Record<NetworkId, number>>;
  timestamp: number;
}

/** An Ilumo name with its owner's profile. */
export interface NameInfo {
  name: string;
  address: string;
  avatar?: string;
  bio?: string;
  /** All text records of the name. */
  socialLinks?: Record<string, string>;
}

export interface NameSearchResult {
  name: string;
  address: string;
  avatar?: string;
}
