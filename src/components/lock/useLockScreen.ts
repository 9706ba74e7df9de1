import { useEffect, useEffectEvent, useState } from 'react';
import { Vibration } from 'react-native';
import { useVisibility } from '@/components/hooks/useVisibility';
import { showDialogOverLock } from '@/platform/dialogs/dialogs';
import { isInFront, onForeground } from '@/platform/runtime/foreground';
import { useAuth } from '@/stores/auth/AuthProvider';
import { usePinAttempts } from '@/components/pin/usePinAttempts';
import { usePinEntry } from '@/components/pin/usePinEntry';
import { PinAttempts } from '@/services/keyStore/pin/PinAttempts';

const ATTEMPTS_BEFORE_RESET_OFFER = 3;
const VIBRATION_MS = 500;

/** An app that locks in the background can show no prompt until it is back. */
function whenInForeground(task: () => void): (() => void) | undefined {
  if (isInFront()) return void task();
  const stop = onForeground(() => {
    stop();
    task();
  });
  return stop;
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
  const { isForeground } = useVisibility();
  const clear = useEffectEvent(entry.clear);
  useEffect(() => {
    if (!isForeground) clear();
  }, [isForeground]);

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
