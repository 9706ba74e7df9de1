import { useCallback, useEffect, useRef, useState } from 'react';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { usePinAttempts } from '@/components/pin/usePinAttempts';
import { showDialog, showDialogOverLock } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { isPinInForce, setUpPin } from '@/services/accounts/pinSetup';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { checkPin } from '@/services/keyStore/checkPin';
import { pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { useAuth } from '@/stores/auth/AuthProvider';
import { errorMessage } from '@/utils/errors/errorMessage';
import type { ChangePinStep } from './changePinSteps';

const noPins = { current: '', new: '', confirm: '' };

/** "unreadable": whether a PIN is set is not known, so none may be set either. */
type Mode = 'checking' | 'unreadable' | 'set' | 'change';

export function useChangePin(leave: () => void) {
  const { recheckAuthState } = useAuth();
  const [mode, setMode] = useState<Mode>('checking');
  const [step, setStep] = useState<ChangePinStep>('current');
  const [pins, setPins] = useState(noPins);
  const { wrongPins, isLockedOut } = usePinAttempts();
  const { isBusy, run } = useOneAtATime();

  const setPin = (pin: string, of = step) => setPins((all) => ({ ...all, [of]: pin }));

  const checkForPin = useCallback(async () => {
    setMode('checking');
    try {
      const hasPin = await isPinInForce(await MultiAccountWalletService.getCurrentWallet());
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

  // Who has entered the present PIN is not who comes back to the screen
  const visit = useRef(0);
  useSecretScreen(() => {
    visit.current += 1;
    setPins(noPins);
    setStep(mode === 'change' ? 'current' : 'new');
  });

  const checkCurrentPin = async () => {
    const { current } = visit;
    try {
      if (await checkPin(pins.current)) {
        if (current !== visit.current) return;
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

  const acceptNewPin = () => {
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
    setPins(noPins);
    await recheckAuthState(); // locks the app: the new PIN is the way back in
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
    if (step === 'new') return acceptNewPin();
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
