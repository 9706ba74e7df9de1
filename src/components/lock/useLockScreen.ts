import { useState } from 'react';

import { usePinEntry } from '@/components/pin/usePinEntry';
import { showDialogOverLock } from '@/platform/dialogs/dialogs';
import { PinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { useAuth } from '@/stores/auth/AuthProvider';

const ATTEMPTS_BEFORE_RESET_OFFER = 3;

/** The PIN entry of the lock screen. Its wrong attempts are counted separately, and only while it is shown. */
export function useLockScreen() {
  const { authState, unlock, unlockWithBiometrics } = useAuth();
  const [attempts] = useState(() => new PinAttempts());

  const entry = usePinEntry({
    attempts,
    check: (pin) =>
      attempts
        .check(() => unlock(pin))
        .catch(() => void showDialogOverLock('Error', 'Failed to verify PIN')),
    onWrong() {
      if (attempts.isLockedOut) {
        showDialogOverLock('Too Many Attempts', 'Wallet locked for 30 seconds');
      } else {
        showDialogOverLock('Incorrect PIN', `${attempts.attemptsLeft} attempts remaining`);
      }
    },
    promptBiometrics: authState.biometricEnabled ? unlockWithBiometrics : undefined,
    lockCount: authState.lockCount,
  });
  return { entry, offersReset: entry.wrongPins >= ATTEMPTS_BEFORE_RESET_OFFER };
}
