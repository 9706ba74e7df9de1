/** ARC-0090 URIs as they were written: numbers are digits of any length until they are validated. */
export type Arc0090Scheme = 'algorand' | 'zun' | 'doveroredu';

export type Arc0090Authority =
  { type: 'none' } | { type: 'genesis-hash' | 'network-alias'; value: string };

interface Common {
  scheme: Arc0090Scheme;
  network: Arc0090Authority;
  fragment?: string;
}

/** What every URI that leads to a transaction may carry. */
export interface TransactionParams {
  fee?: string;
  note?: string;
  /** A note that the user may not change. */
  xnote?: string;
}

export interface PaymentUri extends Common {
  type: 'payment';
  /** Empty when the URI names none. */
  address: string;
  /** A malformed `asset` is kept, to be refused: without it the amount would be one of the coin. */
  params: TransactionParams & { amount?: string; asset?: string; label?: string };
}

export interface KeyregUri extends Common {
  type: 'keyreg';
  address: string;
  isOnline: boolean;
  params: TransactionParams & {
    votekey?: string;
    selkey?: string;
    sprfkey?: string;
    votefst?: string;
    votelst?: string;
    votekd?: string;
  };
}

export interface ApplUri extends Common {
  type: 'appl';
  /** The sender; the zero address when the URI names none. */
  address: string;
  params: TransactionParams & {
    /** The called application, then the foreign ones. */
    app: [string, ...string[]];
    method?: string;
    arg: string[];
    box: string[];
    asset: string[];
    account: string[];
  };
}

export interface AppQueryUri extends Common {
  type: 'app-query';
  appId: string;
  params: {
    box?: string;
    global?: string;
    local?: string;
    algorandaddress?: string;
    tealcode?: boolean;
  };
}

export interface AssetQueryUri extends Common {
  type: 'asset-query';
  assetId: string;
  /** The fields that are asked for. */
  params: Record<string, true>;
}

export type Arc0090ParsedUri = PaymentUri | KeyregUri | ApplUri | AppQueryUri | AssetQueryUri;

export const ZERO_ADDRESS = 'AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAY5HFKQ';
