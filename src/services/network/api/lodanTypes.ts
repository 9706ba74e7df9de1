/** Rows of the Lodan API's responses, with the fields that the wallet uses. */

export interface LodanAccountAsset {
  /** "arc200" or "arc72". Any other value means an ASA. */
  assetType: string;
  /** The asset id if it is an ASA. */
  contractId: number;
  /** Base units as decimal text. */
  balance: string;
  decimals: number;
  name?: string;
  symbol?: string;
  imageUrl?: string;
  /** The USD price of one whole token, as decimal text. */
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

/** An allowance: `spender` may transfer up to `amount` of `owner`'s tokens. */
export interface Arc200Approval {
  owner: string;
  spender: string;
  contractId: number;
  /** Base units as decimal text. "0" once it is spent or revoked. */
  amount: string;
  round: number;
  /** Seconds since the epoch. */
  timestamp: number;
  transactionId: string;
}
