import { findCause, toError } from '@/utils/errors/errorCauses';
import { isRequestFailure } from '@/utils/errors/RequestFailure';
import {
  AuthenticationRequiredError,
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
  LedgerUserRejectedError,
} from '@/services/model/errors';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';

export type LedgerErrorCode =
  | 'LEDGER_DEVICE_NOT_CONNECTED'
  | 'LEDGER_APP_NOT_OPEN'
  | 'LEDGER_USER_REJECTED'
  | 'LEDGER_UNKNOWN'
  | 'LEDGER_APP_VERSION_UNSUPPORTED'
  | 'LEDGER_COMMUNICATION_ERROR'
  | 'LEDGER_APP_INFO_ERROR'
  | 'LEDGER_INVALID_REQUEST'
  | 'LEDGER_TRANSPORT'
  | 'LEDGER_CONNECTION_FAILED';

/** A signing error with a message for the user, and whether a retry makes sense. */
export interface LedgerFriendlyError {
  code: LedgerErrorCode;
  message: string;
  retryable: boolean;
  requiresReconnect?: true;
  requiresAppOpen?: true;
  userAction?: string;
  original: Error;
  /** ms since the epoch */
  timestamp: number;
  deviceState: 'connected' | 'disconnected' | 'unknown';
  attemptCount?: number;
}

type Classification = Pick<LedgerFriendlyError, 'code' | 'retryable' | 'userAction'> &
  Partial<Pick<LedgerFriendlyError, 'requiresReconnect' | 'requiresAppOpen'>> & {
    /** Used if the error has no message. */
    defaultMessage?: string;
  };

const NOT_CONNECTED: Classification = {
  code: 'LEDGER_DEVICE_NOT_CONNECTED',
  retryable: true,
  requiresReconnect: true,
  requiresAppOpen: true,
  userAction: 'Connect and unlock your Ledger, open the Algorand app, then try again.',
  defaultMessage:
    'Ledger device is not connected. Connect and unlock your Ledger, then open the Algorand app.',
};
const APP_NOT_OPEN: Classification = {
  code: 'LEDGER_APP_NOT_OPEN',
  retryable: true,
  requiresAppOpen: true,
  userAction: 'Open the Algorand app on Ledger and try again.',
  defaultMessage: 'Open the Algorand app on your Ledger device.',
};
const REJECTED: Classification = {
  code: 'LEDGER_USER_REJECTED',
  retryable: false,
  userAction: 'Approve on your Ledger to continue, or cancel to abort.',
  defaultMessage: 'Action rejected on Ledger device.',
};

/** Classifies by the Ledger's own error, which may be a cause of `error`. */
export function toLedgerFriendlyError(
  error: unknown,
  context: { attemptCount?: number } = {},
): LedgerFriendlyError {
  const original = toError(error);
  const device = findCause(original, LedgerAccountError);
  const { defaultMessage = '', ...classification } = device
    ? classifyDeviceError(device)
    : classifyOther(original);
  return {
    ...classification,
    message: original.message || defaultMessage,
    original,
    timestamp: Date.now(),
    deviceState: deviceState(),
    attemptCount: context.attemptCount,
  };
}

function classifyDeviceError(error: LedgerAccountError): Classification {
  const { code } = error;
  if (error instanceof LedgerDeviceNotConnectedError) return NOT_CONNECTED;
  if (error instanceof LedgerAppNotOpenError) return APP_NOT_OPEN;
  if (error instanceof LedgerUserRejectedError || code === 'LEDGER_USER_REJECTED') return REJECTED;
  if (code === 'LEDGER_APP_VERSION_UNSUPPORTED')
    return {
      code,
      retryable: false,
      userAction: 'Please update the Algorand app on your Ledger device.',
    };
  if (code === 'LEDGER_COMMUNICATION_ERROR')
    return {
      code,
      retryable: true,
      userAction: 'Check that your Ledger is unlocked and try reconnecting.',
    };
  if (code === 'LEDGER_INVALID_APP_INFO')
    return {
      code: 'LEDGER_APP_INFO_ERROR',
      retryable: true,
      userAction:
        'Ensure the Algorand app is open on your Ledger and try again. If this persists, try disconnecting and reconnecting your Ledger.',
    };
  if (code.startsWith('LEDGER_INVALID_'))
    return { code: 'LEDGER_INVALID_REQUEST', retryable: false };
  if (code.startsWith('LEDGER_STATUS_')) return { code: 'LEDGER_TRANSPORT', retryable: true };
  // An error of the transport library has the library's own code
  if (code === 'LEDGER_TRANSPORT_ERROR' || !code.startsWith('LEDGER_'))
    return {
      code: 'LEDGER_CONNECTION_FAILED',
      retryable: true,
      userAction: 'Try disconnecting and reconnecting your Ledger device.',
    };
  return { code: 'LEDGER_TRANSPORT', retryable: true };
}

const classifyOther = (error: Error): Classification => ({
  code: 'LEDGER_UNKNOWN',
  // No retry with the same wrong PIN, no repeated biometric prompts, and no longer wait for a network that is down
  retryable: !findCause(error, AuthenticationRequiredError) && !isRequestFailure(error),
  defaultMessage: 'Unknown Ledger error',
});

function deviceState(): LedgerFriendlyError['deviceState'] {
  if (ledgerTransportService.getConnectedDevice()) return 'connected';
  return ledgerTransportService.getDevices().length > 0 ? 'disconnected' : 'unknown';
}

const HINTS: Partial<Record<LedgerErrorCode, string>> = {
  LEDGER_APP_INFO_ERROR: 'Make sure you have the latest Algorand app installed on your Ledger.',
  LEDGER_CONNECTION_FAILED:
    'Try using a different USB cable or moving closer to your device for Bluetooth.',
  LEDGER_COMMUNICATION_ERROR: 'Check that no other apps are using your Ledger device.',
};

export function buildUserFacingLedgerMessage(error: LedgerFriendlyError): string {
  const { code, message, userAction } = error;
  return [message, userAction, HINTS[code]].filter(Boolean).join(' ').trim();
}
