import { errorMessage } from '@/utils/errors/errorMessage';

export type BackupErrorCode =
  | 'COLLECTION_FAILED'
  | 'AUTHENTICATION_REQUIRED'
  | 'ENCRYPTION_FAILED'
  | 'DECRYPTION_FAILED'
  | 'INVALID_FILE_FORMAT'
  | 'VERSION_MISMATCH'
  | 'INTEGRITY_CHECK_FAILED'
  | 'RESTORE_FAILED'
  | 'FILE_WRITE_FAILED';

/** Any error of a backup or a restore. Its message is shown to the user. */
export class BackupError extends Error {
  readonly code: BackupErrorCode;

  constructor(message: string, code: BackupErrorCode, options?: ErrorOptions) {
    super(message, options);
    this.name = 'BackupError';
    this.code = code;
  }
}

/** Converts all errors to `BackupError`s, with `failure` before the original message. */
export async function withBackupError<T>(
  failure: string,
  code: BackupErrorCode,
  work: () => Promise<T>,
): Promise<T> {
  try {
    return await work();
  } catch (cause) {
    if (cause instanceof BackupError) throw cause;
    throw new BackupError(`${failure}: ${errorMessage(cause)}`, code, { cause });
  }
}
