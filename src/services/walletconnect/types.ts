/** How one side of a connection describes itself. Nobody vouches for a dApp's. */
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
  /** What the user has shared. Each is a chain's id, a colon and an address. */
  accounts: string[];
  /** In seconds. */
  expiry: number;
}

/** A dApp's wish to connect, in version 2. */
export interface WalletConnectProposalEvent {
  id: number;
  proposer: { publicKey: string; metadata: PeerMetadata };
  requiredNamespaces: Record<string, Namespace>;
  optionalNamespaces: Record<string, Namespace>;
}

/** A dApp's wish to connect, in version 1. */
export interface WalletConnectV1SessionRequest {
  id: number;
  /** The link's: an answer is meant for this dApp, also when another link has come since. */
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
  /** Version 1 only: the code that authenticates its message, which no other message has. */
  seal?: string;
  /** Version 1 names chains by numbers. */
  params: { request: { method: string; params: unknown }; chainId: string | number };
  /** Absent for version 2. */
  version?: 1;
}

export interface QueuedTransactionRequest extends WalletConnectRequestEvent {
  /** When it was queued, in ms. */
  timestamp: number;
}

/** For each entry of a request, the signed transaction in base64, or null when it was not signed. */
export type SignedEntries = (string | null)[];

export interface WalletConnectEvents {
  session_proposal: WalletConnectProposalEvent;
  v1_session_request: WalletConnectV1SessionRequest;
  /** A version 1 link failed after its bridge had been reached. */
  connection_error: unknown;
  /** Another request has its turn, or none. */
  request_changed: undefined;
  sessions_changed: undefined;
}
