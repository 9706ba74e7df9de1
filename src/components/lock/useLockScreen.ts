import { useState } from 'react';

import { usePinEntry } from '@/components/pin/usePinEntry';
import { showDialogOverLock } from '@/platform/dialogs/dialogs';
import { ATTEMPTS_BEFORE_ADVICE, PinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { useAuth } from '@/stores/auth/AuthProvider';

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
  return { entry, offersReset: entry.wrongPins >= ATTEMPTS_BEFORE_ADVICE };
}
