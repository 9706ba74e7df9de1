import type { SigningCallbacks } from './types';

/** The request was cancelled before anything was submitted. */
export class SigningCancelledError extends Error {
  override readonly name = 'SigningCancelledError';

  constructor(message = 'Transaction cancelled by user') {
    super(message);
  }
}

export function assertNotCancelled(callbacks?: SigningCallbacks): void {
  if (callbacks?.signal?.aborted) throw new SigningCancelledError();
}
