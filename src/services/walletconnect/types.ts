/** A request from a connected application, as the service hands it to whoever shows it. */
export interface WalletConnectRequestEvent {
  /** The request's JSON-RPC id. */
  id: number;
  topic: string;
  params: { request: { method: string; params: unknown }; chainId: string };
}

export interface QueuedTransactionRequest extends WalletConnectRequestEvent {
  /** 1 for requests of the older protocol, absent for the current one. */
  version?: number;
  /** When it was queued, in ms. */
  timestamp: number;
}
