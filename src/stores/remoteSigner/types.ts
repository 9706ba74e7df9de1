import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';
import type { AppMode, PairedSigner, SignerConfig } from '@/services/signer/types';

export type { PairedSigner, SignerConfig };

export interface SigningProgress {
  currentIndex: number;
  totalTransactions: number;
  status: 'idle' | 'reviewing';
}

export interface PendingSignatureRequest {
  request: RemoteSignerRequest;
  createdAt: number;
  onComplete?: (response: RemoteSignerResponse) => void;
}

export interface RemoteSignerState {
  appMode: AppMode;
  isInitialized: boolean;
  signerConfig: SignerConfig | null;
  /** The request under review on the signer. */
  pendingRequest: RemoteSignerRequest | null;
  signingProgress: SigningProgress;
  processedRequestIds: ReadonlySet<string>;
  pairedSigners: ReadonlyMap<string, PairedSigner>;
  pendingSignatureRequests: ReadonlyMap<string, PendingSignatureRequest>;
}

export interface RemoteSignerActions {
  /** Reads what is stored; never fails. */
  initialize(): Promise<void>;
  /** The services of the new mode run from the next start of the app on. */
  setAppMode(mode: AppMode): Promise<void>;
  /** Makes this phone a signer with a new device id. */
  initializeSignerConfig(deviceName: string): Promise<void>;
  updateSignerDeviceName(deviceName: string): Promise<void>;

  setPendingRequest(request: RemoteSignerRequest | null): void;
  setSigningProgress(progress: Partial<SigningProgress>): void;
  /** Whether this signer may sign a scanned request at all; the error is for its user. */
  validateRequest(request: RemoteSignerRequest): { valid: boolean; error?: string };
  /** From then on the request is refused for good. */
  markRequestProcessed(requestId: string): void;
  isRequestProcessed(requestId: string): boolean;

  /** Replaces an earlier record of the same device. */
  addPairedSigner(signer: PairedSigner): Promise<void>;
  removePairedSigner(deviceId: string): Promise<void>;
  updateSignerActivity(deviceId: string): Promise<void>;
  getSignerInfo(deviceId: string): PairedSigner | undefined;

  createPendingSignatureRequest(
    request: RemoteSignerRequest,
    onComplete?: PendingSignatureRequest['onComplete'],
  ): void;
  completePendingSignatureRequest(requestId: string, response: RemoteSignerResponse): void;
  cancelPendingSignatureRequest(requestId: string): void;
}
