import { useEffect, useState } from 'react';
import { Vibration } from 'react-native';
import { showDialogOverLock } from '../../platform/dialogs';
import { useAuth } from '../../stores/AuthProvider';
import { usePinEntry } from '../pin/usePinEntry';

const MAX_ATTEMPTS = 5;
const ATTEMPTS_BEFORE_RESET_OFFER = 3;
const LOCKOUT_MS = 30_000;
const VIBRATION_MS = 500;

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

  useEffect(() => {
    if (!isLockedOut) return;
    const timer = setTimeout(() => setWrongPins(0), LOCKOUT_MS);
    return () => clearTimeout(timer);
  }, [isLockedOut]);

  const { biometricEnabled } = authState;
  useEffect(() => {
    if (biometricEnabled) void unlockWithBiometrics();
  }, [biometricEnabled, unlockWithBiometrics]);

  return {
    entry,
    isLockedOut,
    offersBiometrics: biometricEnabled && !isLockedOut,
    offersReset: wrongPins >= ATTEMPTS_BEFORE_RESET_OFFER,
    unlockWithBiometrics,
  };
}
