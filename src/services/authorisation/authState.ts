import type { LedgerDeviceInfo, LedgerField, LedgerStage } from '@/services/ledger/types';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { MAX_PIN_ATTEMPTS } from '@/services/keyStore/pin/PinAttempts';
import type { SigningResult } from '@/services/transactions/types';

export type AuthPhase =
  'idle' | 'authenticating' | 'signing' | 'processing' | 'completed' | 'error';

export type LedgerStatus = 'idle' | LedgerStage['status'] | 'ready' | 'waiting_confirmation';

export type RemoteSignerStatus =
  'idle' | 'displaying_request' | 'waiting_signature' | 'processing_response' | 'error';

/** The state of a signing flow, which the signing modal shows. */
export interface TransactionAuthState {
  state: AuthPhase;
  error: Error | null;
  requiresPin: boolean;
  /** Whether biometrics can be used instead of the PIN. */
  requiresBiometric: boolean;
  /** Whether biometrics are enrolled on the phone and enabled in the app. */
  biometricAvailable: boolean;
  pinAttempts: number;
  maxPinAttempts: number;
  isLocked: boolean;
  isLedgerFlow: boolean;
  ledgerStatus: LedgerStatus;
  ledgerDevice: LedgerDeviceInfo | null;
  /** A notice about the device, or why a signature failed before anything was submitted. */
  ledgerError: string | null;
  /** What the device shows of the transaction that it asks about. */
  ledgerFields: LedgerField[];
  isRemoteSignerFlow: boolean;
  remoteSignerStatus: RemoteSignerStatus;
  remoteSignerRequest: RemoteSignerRequest | null;
  remoteSignerError: string | null;
  signingProgress: { currentStep: number; totalSteps: number; message: string } | null;
  result: SigningResult | null;
}

export const initialAuthState: TransactionAuthState = {
  state: 'idle',
  error: null,
  requiresPin: true,
  requiresBiometric: false,
  biometricAvailable: false,
  pinAttempts: 0,
  maxPinAttempts: MAX_PIN_ATTEMPTS,
  isLocked: false,
  isLedgerFlow: false,
  ledgerStatus: 'idle',
  ledgerDevice: null,
  ledgerError: null,
  ledgerFields: [],
  isRemoteSignerFlow: false,
  remoteSignerStatus: 'idle',
  remoteSignerRequest: null,
  remoteSignerError: null,
  signingProgress: null,
  result: null,
};
