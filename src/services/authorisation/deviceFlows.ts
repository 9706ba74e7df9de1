import type { NetworkId } from '@/services/network/networks';
import type { RemoteSignerResponse } from '@/services/signer/protocol';
import type { TransactionAuthState } from './authState';
import type { SigningRequest } from '@/services/transactions/types';

/**
 * One signing flow, as seen by what leads the user through signing on another device. Once the flow is
 * over `isCurrent` is false and nothing here has an effect any more: ask it after every wait that is
 * followed by more than an update.
 */
export interface SigningFlow {
  readonly request: SigningRequest;
  /** Where the request's transactions belong; the active network when absent. */
  readonly networkId?: NetworkId;
  isCurrent(): boolean;
  /** For what submits: the user won't wait for the network any longer. */
  readonly whenLeft: Promise<void>;
  getState(): TransactionAuthState;
  update(changes: Partial<TransactionAuthState>): void;
  /** Has the request signed and sent. Does nothing while that is under way. */
  sign(): void;
  /** Call it before anything is submitted: from then on the user can't cancel. */
  submitting(): void;
  /** Ends the flow as the user's own decision. */
  reject(message: string): void;
}

export interface LedgerFlow {
  /** Finds the device, makes it ready and calls `sign`. */
  start(): Promise<void>;
  retry(): Promise<void>;
  /** A signature failed before anything was submitted; the state already shows its text. */
  signingFailed(error: Error): void;
  /** The flow is over: ends searches, timers and subscriptions. */
  stop(): void;
}

export interface RemoteSignerFlow {
  /** Builds the request and shows it. */
  start(): Promise<void>;
  startScan(): void;
  /** Back to the code, for a signer that has not read it yet. */
  showRequest(): void;
  processResponse(response: RemoteSignerResponse): Promise<void>;
  stop(): void;
}
