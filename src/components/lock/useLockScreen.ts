import { useEffect, useEffectEvent, useState } from 'react';
import { AppState, Vibration } from 'react-native';
import { showDialogOverLock } from '@/platform/dialogs/dialogs';
import { useAuth } from '@/stores/auth/AuthProvider';
import { usePinEntry } from '@/components/pin/usePinEntry';

const MAX_ATTEMPTS = 5;
const ATTEMPTS_BEFORE_RESET_OFFER = 3;
const LOCKOUT_MS = 30_000;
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

/** PIN entry with its attempts and the pause after too many. All of it ends with the lock screen. */
export function useLockScreen() {
  const { authState, unlock, unlockWithBiometrics } = useAuth();
  const [wrongPins, setWrongPins] = useState(0);
  const isLockedOut = wrongPins >= MAX_ATTEMPTS;

  const entry = usePinEntry(async (pin, clear) => {
    try {
      if (await unlock(pin)) return;
    } catch {
      showDialogOverLock('Error', 'Failed to verify PIN');
      return;
    }
    const attempts = wrongPins + 1;
    setWrongPins(attempts);
    clear();
    Vibration.vibrate(VIBRATION_MS);
    if (attempts >= MAX_ATTEMPTS) {
      showDialogOverLock('Too Many Attempts', 'Wallet locked for 30 seconds');
    } else {
      showDialogOverLock('Incorrect PIN', `${MAX_ATTEMPTS - attempts} attempts remaining`);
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

  useEffect(() => {
    if (!isLockedOut) return;
    const timer = setTimeout(() => setWrongPins(0), LOCKOUT_MS);
    return () => clearTimeout(timer);
  }, [isLockedOut]);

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
