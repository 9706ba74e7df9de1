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
  /** Reads the stored state. Never rejects. */
  initialize(): Promise<void>;
  /** The services of the new mode are started when the app starts next time. */
  setAppMode(mode: AppMode): Promise<void>;
  /** Makes this phone a signer with a new device id. */
  initializeSignerConfig(deviceName: string): Promise<void>;
  updateSignerDeviceName(deviceName: string): Promise<void>;

  setPendingRequest(request: RemoteSignerRequest | null): void;
  setSigningProgress(progress: Partial<SigningProgress>): void;
  /** Whether this signer accepts a scanned request. The error is shown to the user. */
  validateRequest(request: RemoteSignerRequest): { valid: boolean; error?: string };
  /** From now on `validateRequest` refuses this request, also after a restart. */
  markRequestProcessed(requestId: string): void;
  isRequestProcessed(requestId: string): boolean;

  /** Replaces an existing record of the same device. */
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
