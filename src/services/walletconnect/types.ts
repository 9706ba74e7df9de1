/** How one side of a connection describes itself. A dApp's description is not verified. */
export interface PeerMetadata {
  name: string;
  description: string;
  url: string;
  icons: string[];
}

export interface Namespace {
  chains?: string[];
  methods: string[];
  events: string[];
}

/** A connection of either version. */
export interface WalletConnectSessionRecord {
  topic: string;
  /** Absent for version 2. */
  version?: 1;
  peerMetadata: PeerMetadata;
  /** The CAIP-10 ids of the shared accounts: chain id, colon, address. */
  accounts: string[];
  /** In seconds. */
  expiry: number;
}

/** A dApp's connection request in version 2. */
export interface WalletConnectProposalEvent {
  id: number;
  proposer: { publicKey: string; metadata: PeerMetadata };
  requiredNamespaces: Record<string, Namespace>;
  optionalNamespaces: Record<string, Namespace>;
}

/** A dApp's connection request in version 1. */
export interface WalletConnectV1SessionRequest {
  id: number;
  /** The topic of the link. It identifies the dApp if the user has opened another link in the meantime. */
  topic: string;
  peerMeta: PeerMetadata;
  chainId: number;
}

export type Proposal = WalletConnectProposalEvent | WalletConnectV1SessionRequest;

/** A request from a connected dApp. */
export interface WalletConnectRequestEvent {
  /** The request's JSON-RPC id. */
  id: number;
  topic: string;
  /** Version 1 only: the HMAC of the encrypted message. It tells apart two requests with the same id. */
  seal?: string;
  /** In version 1, the chain id is a number. */
  params: { request: { method: string; params: unknown }; chainId: string | number };
  /** Absent for version 2. */
  version?: 1;
}

export interface QueuedTransactionRequest extends WalletConnectRequestEvent {
  /** When it was queued, in ms. */
  timestamp: number;
}

/** For each entry of a request, the signed transaction in Base64, or null if it was not signed. */
export type SignedEntries = (string | null)[];

export interface WalletConnectEvents {
  session_proposal: WalletConnectProposalEvent;
  v1_session_request: WalletConnectV1SessionRequest;
  /** The link of a connected dApp was opened again, so no proposal follows. */
  connected_already: undefined;
  /** A version 1 link failed after the connection to its bridge. */
  connection_error: unknown;
  /** `currentRequest` may have changed. */
  request_changed: undefined;
  /** Requests have expired or their dApp has disconnected, before the user has answered them. */
  requests_unanswered: WalletConnectRequestEvent[];
  sessions_changed: undefined;
}
