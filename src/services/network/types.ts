import type { NetworkId } from './networks';

/** The health of one network; healthy means `isConnected` and `indexerHealth`. */
export interface NetworkStatus {
  /** Node and indexer both answered the last check. */
  isConnected: boolean;
  /** Milliseconds since the epoch; 0 before the first check. */
  lastSync: number;
  /** The node's last round; 0 when it did not answer. */
  algodHeight: number;
  indexerHealth: boolean;
  lodanHealth?: boolean;
  ilumoHealth?: boolean;
}

/** Who signs for an address on one network. */
export interface RekeyInfo {
  isRekeyed: boolean;
  authAddress?: string;
  /** Milliseconds since the epoch, when the rekeying payment is recent enough to be found. */
  rekeyedAt?: number;
}

/** A holding on one network. The native coin is not a row here but `amount` of its balance. */
export interface AssetBalance {
  /** ASA id, or the contract id of an ARC-200 token. */
  assetId: number;
  /** Base units; ARC-200 amounts can exceed 64 bits. */
  amount: bigint;
  decimals: number;
  /**
   * The asset's decimals could not be read anywhere: `decimals` is 0 and means nothing. Show neither
   * an amount in whole tokens nor a value, and refuse to send.
   */
  decimalsUnknown?: true;
  name?: string;
  unitName?: string;
  symbol?: string;
  imageUrl?: string;
  /** USD price of one whole token, not of the holding, as decimal text. */
  usdValue?: string;
  /** The indexing service's mark (1 is verified), or that of the token mapping on a merged row. */
  verified?: boolean | number;
  assetType: 'asa' | 'arc200';
  contractId?: number;
  /** Only on the row of a network's coin: what of `amount` the account must keep. */
  minBalance?: bigint;
}

/** What a balance could not be told anew, though the node answered. */
export interface BalanceGaps {
  /** The indexing service was silent: ARC-200 tokens are missing, or as they were last known. */
  lacksTokens?: true;
  /** A price source was silent: prices are missing, or as they were last known. */
  lacksPrices?: true;
  /** The node would not say how some assets are divided: they count for nothing. */
  lacksDetails?: true;
  /** Not even the last known is there of all that is lacking: a total is too small. */
  isIncomplete?: true;
}

/** What one address holds on one network. */
export interface AccountBalance extends BalanceGaps {
  address: string;
  /** Native coin in base units (6 decimals). */
  amount: bigint;
  minBalance: bigint;
  /** The node's assets in its order, then the ARC-200 tokens. */
  assets: AssetBalance[];
  /** USD price of one ZUN, only on the Zun network; 0 when no price is known. */
  zunPrice?: number;
  /** USD price of one ALGO, only on Algorand; 0 when no price is known. */
  algoPrice?: number;
  rekeyInfo: RekeyInfo;
}

export type TransactionType =
  'payment' | 'asset-transfer' | 'asset-config' | 'application-call' | 'arc200-transfer';

/** One row of a history. */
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
  /** The rest that a closing transaction moves to somebody other than its receiver: a row of its own. */
  isRemainder?: true;
  /** Whose key signs for the sender from then on. */
  rekeyTo?: string;
  note?: string;
  confirmedRound: number;
}

/** What a page tells of one server's list: everything between these times. */
export interface ReadSpan {
  /** The time of the oldest row that was read; 0 when the list has ended. */
  since: number;
  /** The time of the newest; 0 when there was none. */
  until: number;
}

export interface TransactionHistoryPage {
  transactions: TransactionRecord[];
  nextToken?: string;
  hasMore: boolean;
  /** One for each list that the page is made of. */
  spans: ReadSpan[];
}

/** The history of all kinds has no `hasMore`: there is another page when there is a token. */
export type CombinedHistoryPage = Omit<TransactionHistoryPage, 'hasMore'>;

export interface FirstTransaction {
  timestamp: number;
  round: number;
  id: string;
}

/** An asset as the node and the indexer describe it. */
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

/** One twin of a token family. */
export interface MappedToken {
  networkId: NetworkId;
  /** ASA id, 0 for the native coin, or the contract id of an ARC-200 token. */
  assetId: number;
  symbol: string;
  decimals: number;
}

/** A family of twins: the same token on both networks. */
export interface TokenMapping {
  mappingId: string;
  /** Name and symbol under which the merged token is shown. */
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

/** A row of the merged view: a family of twins, or a single token. */
export interface MultiNetworkAssetBalance extends AssetBalance {
  /** Only on merged rows. */
  mappingId?: string;
  /** Every holding that this row stands for. */
  sourceBalances: SourceBalance[];
  isMapped: boolean;
  /** The network of the first source. */
  primaryNetwork: NetworkId;
}

/** What one address holds on all networks that answered. */
export interface MultiNetworkBalance extends Omit<BalanceGaps, 'isIncomplete'> {
  address: string;
  /** Highest USD value first. */
  assets: MultiNetworkAssetBalance[];
  /** The networks that answered. What the rows tell of another one is its last known balance. */
  sourceNetworks: NetworkId[];
  /** What these hold is known in part only. */
  incompleteNetworks?: NetworkId[];
  /** Native coin in base units. */
  perNetworkAmounts: Partial<Record<NetworkId, bigint>>;
  /** USD price of one whole native coin, where known. */
  perNetworkPrices: Partial<Record<NetworkId, number>>;
  timestamp: number;
}

/** An Ilumo name with its profile. */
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
