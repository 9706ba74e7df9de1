/** Rows of the Lodan API's answers, with the fields that the wallet reads. */

/** A holding of any kind. */
export interface LodanAccountAsset {
  /** "arc200" and "arc72" name those kinds; any other value stands for an ASA. */
  assetType: string;
  /** For an ASA its id. */
  contractId: number;
  /** Base units as decimal text. */
  balance: string;
  decimals: number;
  name?: string;
  symbol?: string;
  imageUrl?: string;
  /** USD price of one whole token as decimal text. */
  usdValue?: string;
  /** 1 is verified. */
  verified?: number;
}

export interface Arc200Transfer {
  transactionId: string;
  sender: string;
  receiver: string;
  /** Base units as decimal text. */
  amount: string;
  /** Seconds since the epoch. */
  timestamp: number;
  contractId: number;
  round: number;
  note?: string;
}

export interface Arc200TokenMetadata {
  contractId: number;
  name: string;
  symbol: string;
  decimals: number;
  imageUrl?: string;
  /** 1 is verified. */
  verified?: number;
}

/** An allowance: what `spender` may take of `owner`'s tokens. */
export interface Arc200Approval {
  owner: string;
  spender: string;
  contractId: number;
  /** Base units as decimal text; "0" once spent or withdrawn. */
  amount: string;
  round: number;
  /** Seconds since the epoch. */
  timestamp: number;
  transactionId: string;
}
