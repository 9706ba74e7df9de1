import type { RemoteSignerRequest, RemoteSignerResponse } from '../signer/protocol';
import { initialAuthState, type TransactionAuthState } from './authState';
import type { SigningRequest } from './types';

const unfinished = (): never => {
  throw new Error('The signing controller is not built yet');
};

/** Leads one signing flow at a time from authentication to its outcome. */
export class TransactionAuthController {
  subscribe(listener: (state: TransactionAuthState) => void): () => void {
    return () => {};
  }

  getState(): TransactionAuthState {
    return initialAuthState;
  }

  async initializeSigningFlow(request: SigningRequest): Promise<void> {
    unfinished();
  }

  /** True when the PIN was right. */
  async authenticateWithPin(pin: string): Promise<boolean> {
    return unfinished();
  }

  async authenticateWithBiometrics(): Promise<boolean> {
    return unfinished();
  }

  /** Stops the flow. False when it is too late: the transaction is already on its way. */
  cancel(): boolean {
    return unfinished();
  }

  resetAfterDismiss(): void {}

  async retryLedgerConnection(): Promise<void> {
    unfinished();
  }

  startRemoteSignerScan(): void {}

  async processRemoteSignerResponse(response: RemoteSignerResponse): Promise<void> {
    unfinished();
  }

  cancelRemoteSignerFlow(): void {}

  getRemoteSignerRequest(): RemoteSignerRequest | null {
    return null;
  }

  /** For the owning screen, when it closes. */
  cleanup(): void {}
}
