interface OnChain {
  txid: string;
  round: number;
  /** The block's time, in seconds since the epoch */
  timestamp: number;
}

/** A row of "messages". Rows of the back end can be wrong or forged, so check them against the chain. */
export interface MessageRow extends OnChain {
  sender: string;
  receiver: string;
  note: string;
  version: number;
}

/** A row of "message_keys". */
export interface MessageKeyRow extends OnChain {
  address: string;
  /** Base64 */
  messaging_public_key: string;
}

/** A row of "wallet_events". */
export interface WalletEvent {
  id: number | string;
  event_type: string;
  sender: string;
  receiver: string;
  [column: string]: unknown;
}
