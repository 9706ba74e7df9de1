/*
 * Connects PIN entry and biometrics to one guarded call of `onSuccess`. A right PIN starts the
 * action at once, whereas a biometric success is only remembered until `confirm` is called. Either
 * way the dialog counts as authorised until the action has settled.
 */
import { useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { usePinEntry } from '@/components/pin/usePinEntry';
import { showDialog } from '@/platform/dialogs/dialogs';
import { askForBiometrics } from '@/services/keyStore/biometrics';
import { checkPin } from '@/services/keyStore/checkPin';
import { pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { getAuthMessage } from './authorisationTexts';

interface AuthorisationOptions {
  purpose: string;
  offersBiometrics: boolean;
  onSuccess: (pin?: string) => void | Promise<void>;
}

/** The state of an open authorisation dialog, from the first digit to the end of the authorised action. */
export function useAuthorisation({ purpose, offersBiometrics, onSuccess }: AuthorisationOptions) {
  const [hasPassedBiometrics, setHasPassedBiometrics] = useState(false);
  const { isBusy: isAuthorised, run } = useOneAtATime();

  const authorise = (pin?: string) =>
    run(async () => {
      try {
        // A failure is logged and goes no further, so the caller has to report its own errors.
        await onSuccess(pin);
      } catch (error) {
        console.error('An authorised action failed:', error);
      }
      // Each biometric success is good for one action. The next one needs a new PIN or prompt.
      setHasPassedBiometrics(false);
    });

  const entry = usePinEntry({
    check: (pin) =>
      checkPin(pin).catch((error) => {
        showDialog('Error', 'Failed to verify PIN');
        // Thrown again so that the entry doesn't take a failed check for a wrong PIN.
        throw error;
      }),
    onWrong() {
      if (pinAttempts.isLockedOut) {
        showDialog('Too Many Attempts', 'Authentication locked for 30 seconds');
      } else {
        showDialog('Incorrect PIN', `${pinAttempts.attemptsLeft} attempts remaining`);
      }
    },
    onPassed: authorise,
    promptBiometrics: offersBiometrics
      ? async () => {
          setHasPassedBiometrics(await askForBiometrics(getAuthMessage(purpose)));
          return false; // the user must press "Confirm" first
        }
      : undefined,
  });

  // The wrapper drops its arguments, so a press event can't be passed on as the PIN.
  return { entry, hasPassedBiometrics, isAuthorised, confirm: () => authorise() };
}
