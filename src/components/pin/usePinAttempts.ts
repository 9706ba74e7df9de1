import { useEffect, useSyncExternalStore } from 'react';
import { onForeground } from '@/platform/runtime/foreground';
import {
  MAX_PIN_ATTEMPTS,
  type PinAttempts,
  pinAttempts,
} from '@/services/keyStore/pin/PinAttempts';

/** The number of wrong PINs, and whether PIN entry is locked for a while because of them. */
export function usePinAttempts(attempts: PinAttempts = pinAttempts) {
  const wrongPins = useSyncExternalStore(attempts.subscribe, () => attempts.wrongPins);
  useLockoutRefresh(attempts);
  return { wrongPins, isLockedOut: wrongPins >= MAX_PIN_ATTEMPTS };
}

/**
 * Ends the lockout on time even if the clock was set back, which delays its timer. To change the clock the user has to
 * leave the app, so it is enough to check when the app returns.
 */
export function useLockoutRefresh(attempts: PinAttempts = pinAttempts): void {
  useEffect(() => onForeground(attempts.refresh), [attempts]);
}
