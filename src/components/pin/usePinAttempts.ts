import { useEffect, useSyncExternalStore } from 'react';
import { onForeground } from '@/platform/runtime/foreground';
import {
  MAX_PIN_ATTEMPTS,
  type PinAttempts,
  pinAttempts,
} from '@/services/keyStore/pin/PinAttempts';

/** How many PINs were wrong, and whether the pause after too many is on. */
export function usePinAttempts(attempts: PinAttempts = pinAttempts) {
  const wrongPins = useSyncExternalStore(attempts.subscribe, () => attempts.wrongPins);
  useLockoutRefresh(attempts);
  return { wrongPins, isLockedOut: wrongPins >= MAX_PIN_ATTEMPTS };
}

/** Ends the pause in time also when the clock was set back: nobody does that without leaving the app. */
export function useLockoutRefresh(attempts: PinAttempts = pinAttempts): void {
  useEffect(() => onForeground(attempts.refresh), [attempts]);
}
