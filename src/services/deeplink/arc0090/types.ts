export const arc0090Schemes = ['algorand', 'zun', 'doveroredu'] as const;
export type Arc0090Scheme = (typeof arc0090Schemes)[number];

export type Arc0090Authority =
  { type: 'none' } | { type: 'genesis-hash' | 'network-alias'; value: string };

interface Common {
  scheme: Arc0090Scheme;
  network: Arc0090Authority;
  fragment?: string;
}

/** The parameters that all transaction URIs have in common. */
export interface TransactionParams {
  fee?: string;
  note?: string;
  /** A note that the user may not change. */
  xnote?: string;
}

export interface PaymentUri extends Common {
  type: 'payment';
  /** Empty if the URI contains none. */
  address: string;
  /** A malformed `asset` is kept for the validation: without it, the URI would ask for a payment in coins. */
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
  /** The sender. The zero address if the URI contains none. */
  address: string;
  params: TransactionParams & {
    /** The id of the called application, followed by the foreign applications. */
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
  /** The requested fields. */
  params: Record<string, true>;
}

/** Numbers are still strings, as they can have any length before the validation. */
export type Arc0090ParsedUri = PaymentUri | KeyregUri | ApplUri | AppQueryUri | AssetQueryUri;

export const ZERO_ADDRESS = 'AAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAAY5HFKQ';
