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

/** A signing failure with what it means for the next attempt and for the user. */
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
