import type { SigningCallbacks } from './types';

/** Whoever asked has withdrawn before anything was submitted. */
export class SigningCancelledError extends Error {
  override readonly name = 'SigningCancelledError';

  constructor(message = 'Transaction cancelled by user') {
    super(message);
  }
}

export function assertCurrent(callbacks?: SigningCallbacks): void {
  if (callbacks?.signal?.aborted) throw new SigningCancelledError();
}
