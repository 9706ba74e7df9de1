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

/** Every failure of a backup or a restore. Its message is for the user. */
export class BackupError extends Error {
  readonly code: BackupErrorCode;

  constructor(message: string, code: BackupErrorCode, options?: ErrorOptions) {
    super(message, options);
    this.name = 'BackupError';
    this.code = code;
  }
}

/** Lets a `BackupError` pass, and makes one of any other failure: "<what failed>: <its message>". */
export async function failingAs<T>(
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
