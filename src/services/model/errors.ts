/** The base class of all account errors. Callers check the class or the code, and show the message to the user. */
export class AccountError extends Error {
  readonly code: string;

  constructor(message: string, code: string, options?: ErrorOptions) {
    super(message, options);
    this.name = 'AccountError';
    this.code = code;
  }
}

export class AccountNotFoundError extends AccountError {
  constructor(message = 'Account not found', options?: ErrorOptions) {
    super(message, 'ACCOUNT_NOT_FOUND', options);
  }
}

export class AccountExistsError extends AccountError {
  /** Tells the user how to import the key nevertheless, if the wallet has the account without it. */
  advice?: string;

  constructor(message = 'Account already exists', options?: ErrorOptions) {
    super(message, 'ACCOUNT_EXISTS', options);
  }
}

export class InvalidAddressError extends AccountError {
  constructor(message = 'Invalid address', options?: ErrorOptions) {
    super(message, 'INVALID_ADDRESS', options);
  }
}

export class InvalidMnemonicError extends AccountError {
  constructor(message = 'Invalid mnemonic phrase', options?: ErrorOptions) {
    super(message, 'INVALID_MNEMONIC', options);
  }
}

export class RekeyVerificationError extends AccountError {
  constructor(message = 'Cannot verify rekey relationship', options?: ErrorOptions) {
    super(message, 'REKEY_VERIFICATION_FAILED', options);
  }
}

export class AccountStorageError extends AccountError {
  constructor(message = 'Account storage error', options?: ErrorOptions) {
    super(message, 'ACCOUNT_STORAGE_ERROR', options);
  }
}

export class AccountRetrievalError extends AccountError {
  constructor(message = 'Account retrieval error', options?: ErrorOptions) {
    super(message, 'ACCOUNT_RETRIEVAL_ERROR', options);
  }
}

export class AccountCreationError extends AccountError {
  constructor(message = 'Account creation error', options?: ErrorOptions) {
    super(message, 'ACCOUNT_CREATION_ERROR', options);
  }
}

export class AccountImportError extends AccountError {
  constructor(message = 'Account import error', options?: ErrorOptions) {
    super(message, 'ACCOUNT_IMPORT_ERROR', options);
  }
}

export class TransactionSigningError extends AccountError {
  constructor(message = 'Transaction signing error', options?: ErrorOptions) {
    super(message, 'TRANSACTION_SIGNING_ERROR', options);
  }
}

export class AuthenticationRequiredError extends AccountError {
  constructor(message = 'Authentication required', options?: ErrorOptions) {
    super(message, 'AUTHENTICATION_REQUIRED', options);
  }
}

export class LedgerAccountError extends AccountError {
  constructor(
    message = 'Ledger account error',
    code = 'LEDGER_ACCOUNT_ERROR',
    options?: ErrorOptions,
  ) {
    super(message, code, options);
    this.name = 'LedgerAccountError';
  }
}

export class LedgerDeviceNotConnectedError extends LedgerAccountError {
  constructor(message = 'Ledger device is not connected', options?: ErrorOptions) {
    super(message, 'LEDGER_DEVICE_NOT_CONNECTED', options);
  }
}

/** The user has denied the app Bluetooth, which they can only change in the phone's settings. */
export class BluetoothRefusedError extends LedgerAccountError {}

export class LedgerAppNotOpenError extends LedgerAccountError {
  constructor(message = 'Required Ledger app is not open', options?: ErrorOptions) {
    super(message, 'LEDGER_APP_NOT_OPEN', options);
  }
}

export class LedgerUserRejectedError extends LedgerAccountError {
  constructor(message = 'Ledger device rejected the request', options?: ErrorOptions) {
    super(message, 'LEDGER_USER_REJECTED', options);
  }
}
