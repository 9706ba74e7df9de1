import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Vibration } from 'react-native';

import { biometrics } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { usePinAttempts } from '@/components/pin/usePinAttempts';
import { usePinEntry } from '@/components/pin/usePinEntry';
import { getAuthMessage } from './authorisationTexts';

const VIBRATION_MS = 500;

interface AuthorisationOptions {
  purpose: string;
  offersBiometrics: boolean;
  onSuccess: (pin?: string) => void | Promise<void>;
}

type Stage = 'keypad' | 'checking' | 'recognised' | 'authorised';

/**
 * One opening of the authorisation dialog, from the first digit to what the opener makes of it. Only one check
 * runs at a time, and one that ends after the dialog has gone authorises nothing.
 */
export function useAuthorisation({ purpose, offersBiometrics, onSuccess }: AuthorisationOptions) {
  const [stage, setStage] = useState<Stage>('keypad');
  const { wrongPins, isLockedOut } = usePinAttempts();
  const isOpen = useRef(false);
  const isBusy = useRef(false); // two fast taps may come between two drawings

  /** `work` gives the stage that follows. */
  async function oneAtATime(during: Stage, work: () => Promise<Stage>): Promise<void> {
    if (isBusy.current) return;
    isBusy.current = true;
    setStage(during);
    const next = await work();
    isBusy.current = false;
    if (isOpen.current) setStage(next);
  }

  async function authorise(pin?: string): Promise<Stage> {
    setStage('authorised');
    try {
      await onSuccess(pin);
    } catch (error) {
      console.error('An authorised action failed:', error);
    }
    return 'keypad';
  }

  function refuse(): void {
    Vibration.vibrate(VIBRATION_MS);
    if (pinAttempts.isPaused) {
      showDialog('Too Many Attempts', 'Authentication locked for 30 seconds');
    } else {
      showDialog('Incorrect PIN', `${pinAttempts.left} attempts remaining`);
    }
  }

  const entry = usePinEntry((pin, clear) =>
    oneAtATime('checking', async () => {
      let isRight: boolean;
      try {
        isRight = await pinAttempts.check(() => AccountSecureStorage.verifyPin(pin));
      } catch {
        if (isOpen.current) showDialog('Error', 'Failed to verify PIN');
        return 'keypad';
      } finally {
        clear();
      }
      if (!isOpen.current) return 'keypad';
      if (isRight) return authorise(pin);
      refuse();
      return 'keypad';
    }),
  );

  const recognise = () =>
    oneAtATime('checking', async () =>
      (await askForBiometrics(getAuthMessage(purpose))) ? 'recognised' : 'keypad',
    );
  const offerBiometrics = useEffectEvent(() => {
    if (offersBiometrics) void recognise();
  });

  useEffect(() => {
    isOpen.current = true;
    offerBiometrics();
    return () => {
      isOpen.current = false;
    };
  }, []);

  return {
    stage,
    wrongPins,
    isLockedOut,
    entry,
    recognise,
    confirm: () => oneAtATime('authorised', () => authorise()),
  };
}

async function askForBiometrics(promptMessage: string): Promise<boolean> {
  try {
    const { available, enrolled } = await biometrics.getCapability();
    if (!available || !enrolled) return false;
    const prompt = { promptMessage, fallbackLabel: 'Use PIN', cancelLabel: 'Cancel' };
    return (await biometrics.authenticate({ ...prompt, requireConfirmation: false })).success;
  } catch (error) {
    console.error('Biometric authentication error:', error);
    return false;
  }
}
