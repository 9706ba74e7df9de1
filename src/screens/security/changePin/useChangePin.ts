import { useCallback, useEffect, useRef, useState } from 'react';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { usePinAttempts } from '@/components/pin/usePinAttempts';
import { showDialog, showDialogOverLock } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { hasActivePin, setUpPin } from '@/services/accounts/pinSetup';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { checkPin } from '@/services/keyStore/checkPin';
import { pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { useAuth } from '@/stores/auth/AuthProvider';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { ChangePinStep } from './changePinSteps';

const emptyPins = { current: '', new: '', confirm: '' };

/** "unreadable": the app can't find out whether there is a PIN, so it must not set a new one. */
type Mode = 'checking' | 'unreadable' | 'set' | 'change';

export function useChangePin(leave: () => void) {
  const { recheckAuthState } = useAuth();
  const [mode, setMode] = useState<Mode>('checking');
  const [step, setStep] = useState<ChangePinStep>('current');
  const [pins, setPins] = useState(emptyPins);
  const { wrongPins, isLockedOut } = usePinAttempts();
  const { isBusy, run } = useOneAtATime();

  const setPin = (pin: string) => setPins((all) => ({ ...all, [step]: pin }));

  const checkForPin = useCallback(async () => {
    setMode('checking');
    try {
      const hasPin = await hasActivePin(await MultiAccountWalletService.getCurrentWallet());
      setStep(hasPin ? 'current' : 'new');
      setMode(hasPin ? 'change' : 'set');
    } catch (error) {
      console.error('Failed to check for a PIN:', error);
      setMode('unreadable');
    }
  }, []);

  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the first check starts here
    void checkForPin();
  }, [checkForPin]);

  // Whoever comes back to the screen may be another person, and has to enter the current PIN again
  const visitNumber = useRef(0);
  useSecretScreen(() => {
    visitNumber.current += 1;
    setPins(emptyPins);
    setStep(mode === 'change' ? 'current' : 'new');
  });

  const checkCurrentPin = async () => {
    const startedIn = visitNumber.current;
    try {
      if (await checkPin(pins.current)) {
        if (startedIn !== visitNumber.current) return; // the user has left the screen
        setStep('new');
        return;
      }
    } catch {
      setPin('');
      showDialog('Error', 'Failed to verify PIN. Please try again.');
      return;
    }
    setPin('');
    if (pinAttempts.isLockedOut) {
      showDialog(
        'Too Many Attempts',
        'Too many failed PIN attempts. Please try again later.',
        [{ text: 'OK', onPress: leave }],
        { cancelable: false },
      );
    } else {
      showDialog('Incorrect PIN', `Incorrect PIN. ${pinAttempts.attemptsLeft} attempts remaining.`);
    }
  };

  const checkNewPin = () => {
    if (mode === 'change' && pins.new === pins.current) {
      showDialog('Error', 'New PIN must be different from current PIN');
      setPin('');
    } else {
      setStep('confirm');
    }
  };

  const storePin = async () => {
    if (pins.confirm !== pins.new) {
      showDialog('Error', 'PINs do not match. Please try again.');
      setPin('');
      return;
    }
    const isFirst = mode === 'set';
    try {
      if (isFirst) await setUpPin(pins.new);
      else await AccountSecureStorage.changePin(pins.current, pins.new);
    } catch (error) {
      showDialog('Error', `Failed to ${isFirst ? 'set' : 'change'} PIN: ${errorMessage(error)}`);
      return;
    }
    setPins(emptyPins);
    await recheckAuthState(); // locks the app, so that the user unlocks it with the new PIN
    const done = isFirst ? 'set up' : 'updated';
    showDialogOverLock(
      isFirst ? 'PIN Set Successfully' : 'PIN Changed Successfully',
      `Your PIN has been ${done} successfully.`,
      [{ text: 'OK', onPress: leave }],
      { cancelable: false },
    );
  };

  const proceed = () => {
    if (step === 'current') return checkCurrentPin();
    if (step === 'new') return checkNewPin();
    return storePin();
  };

  const goBack = () => {
    if (step === 'confirm') {
      setPin('');
      setStep('new');
    } else if (step === 'new' && mode === 'change') {
      setPin('');
      setStep('current');
    } else {
      leave();
    }
  };

  return {
    mode,
    step,
    pin: pins[step],
    setPin,
    wrongPins,
    isLockedOut,
    isBusy,
    proceed: () => run(proceed),
    goBack,
    checkForPin,
  };
}
