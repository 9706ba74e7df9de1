import type { SigningCallbacks } from './types';

/** Whoever asked has withdrawn before anything was submitted. */
export class SigningCancelledError extends Error {
  override readonly name = 'SigningCancelledError';

  constructor(message = 'Transaction cancelled by user') {
    super(message);
  }
}

export const isCurrent = (callbacks?: SigningCallbacks) => callbacks?.isCurrent?.() ?? true;

export function assertCurrent(callbacks?: SigningCallbacks): void {
  if (!isCurrent(callbacks)) throw new SigningCancelledError();
}
