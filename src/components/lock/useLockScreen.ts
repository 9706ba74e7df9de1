import { useEffect, useEffectEvent, useState } from 'react';
import { AppState, Vibration } from 'react-native';
import { showDialogOverLock } from '@/platform/dialogs/dialogs';
import { useAuth } from '@/stores/auth/AuthProvider';
import { usePinAttempts } from '@/components/pin/usePinAttempts';
import { usePinEntry } from '@/components/pin/usePinEntry';
import { PinAttempts } from '@/services/keyStore/pin/PinAttempts';

const ATTEMPTS_BEFORE_RESET_OFFER = 3;
const VIBRATION_MS = 500;

/** An app that locks in the background can show no prompt until it is back. */
function whenInForeground(task: () => void): (() => void) | undefined {
  if (AppState.currentState !== 'background') return void task();
  const subscription = AppState.addEventListener('change', (state) => {
    if (state !== 'active') return;
    subscription.remove();
    task();
  });
  return () => subscription.remove();
}

/** PIN entry with a count of its own, which ends with the lock screen. */
export function useLockScreen() {
  const { authState, unlock, unlockWithBiometrics } = useAuth();
  const [attempts] = useState(() => new PinAttempts());
  const { wrongPins, isLockedOut } = usePinAttempts(attempts);

  const entry = usePinEntry(async (pin, clear) => {
    try {
      if (await attempts.check(() => unlock(pin))) return;
    } catch {
      showDialogOverLock('Error', 'Failed to verify PIN');
      return;
    }
    clear();
    Vibration.vibrate(VIBRATION_MS);
    if (attempts.isPaused) {
      showDialogOverLock('Too Many Attempts', 'Wallet locked for 30 seconds');
    } else {
      showDialogOverLock('Incorrect PIN', `${attempts.left} attempts remaining`);
    }
  });

  // Whoever finds the phone must not find half a PIN
  const clearWhenLeaving = useEffectEvent((state: string) => {
    if (state === 'background') entry.clear();
  });
  useEffect(() => {
    const subscription = AppState.addEventListener('change', (state) => clearWhenLeaving(state));
    return () => subscription.remove();
  }, []);

  const { biometricEnabled } = authState;
  useEffect(() => {
    if (biometricEnabled) return whenInForeground(() => void unlockWithBiometrics());
  }, [biometricEnabled, unlockWithBiometrics]);

  return {
    entry,
    isLockedOut,
    offersBiometrics: biometricEnabled && !isLockedOut,
    offersReset: wrongPins >= ATTEMPTS_BEFORE_RESET_OFFER,
    unlockWithBiometrics,
  };
}
