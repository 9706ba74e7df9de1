import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Vibration } from 'react-native';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useVisibility } from '@/components/hooks/useVisibility';
import { PIN_LENGTH } from '@/services/keyStore/pin/pin';
import { type PinAttempts, pinAttempts } from '@/services/keyStore/pin/PinAttempts';
import { usePinAttempts } from './usePinAttempts';

const VIBRATION_MS = 500;

interface PinEntryOptions {
  /**
   * Whether the PIN is right; a wrong one is counted among `attempts` by then. Undefined when nobody can tell, and
   * the digits are to stay.
   */
  check: (pin: string) => Promise<boolean | undefined>;
  attempts?: PinAttempts;
  onWrong?: () => void;
  /** Asks for a finger or face, and tells whether that was enough. Absent where none is offered. */
  promptBiometrics?: () => Promise<boolean>;
  /** With the PIN after a PIN, without one after a finger or face. Nothing else begins before it has ended. */
  onPassed?: (pin?: string) => void | Promise<void>;
  isLockScreen?: boolean;
}

export type PinEntry = ReturnType<typeof usePinEntry>;

/**
 * The digits of a keypad, or the finger or face in their place. The sixth digit completes the PIN, and nothing
 * changes it while it is checked. Digits go when the app is left or locks: whoever comes next finds none.
 */
export function usePinEntry(options: PinEntryOptions) {
  const { attempts = pinAttempts, promptBiometrics, isLockScreen = false } = options;
  const digits = useRef(''); // a ref: state changes only with the next render
  const [length, setLength] = useState(0);
  const [wasWrong, setWasWrong] = useState(false);
  const checking = useOneAtATime();
  const prompting = useOneAtATime();
  const isMounted = useRef(false);

  const setDigits = (next: string) => {
    digits.current = next;
    setLength(next.length);
  };

  const submit = async (pin: string) => {
    try {
      const isRight = await options.check(pin);
      if (isRight === undefined) return;
      setDigits('');
      setWasWrong(!isRight);
      if (!isMounted.current) return; // whoever has closed the dialog meanwhile authorises nothing
      if (isRight) return await options.onPassed?.(pin);
      Vibration.vibrate(VIBRATION_MS);
      options.onWrong?.();
    } catch (error) {
      console.error('PIN authentication error:', error);
      setDigits('');
    }
  };

  const prompt = () =>
    prompting.run(async () => {
      try {
        if ((await promptBiometrics?.()) && isMounted.current) await options.onPassed?.();
      } catch (error) {
        console.error('Biometric authentication error:', error);
      }
    });

  useEffect(() => {
    isMounted.current = true;
    return () => void (isMounted.current = false);
  }, []);

  const { isForeground, isLocked } = useVisibility();
  const isInView = isForeground && isLocked === isLockScreen;
  const clearDigits = useEffectEvent(() => setDigits(''));
  useEffect(() => (isInView ? () => clearDigits() : undefined), [isInView]);

  const wasPrompted = useRef(false);
  const promptOnce = useEffectEvent(() => {
    if (!wasPrompted.current) void prompt();
    wasPrompted.current = true;
  });
  // Behind the lock, a face that means to unlock the app would sign
  const canPrompt = promptBiometrics !== undefined && isInView;
  useEffect(() => {
    if (canPrompt) promptOnce();
  }, [canPrompt]);

  return {
    length,
    isChecking: checking.isBusy,
    isPrompting: prompting.isBusy,
    /** The last PIN that was typed here, and not in another place. */
    wasWrong,
    ...usePinAttempts(attempts),
    enterDigit: (digit: string) =>
      checking.run(() => {
        if (digits.current.length === PIN_LENGTH) return;
        setDigits(digits.current + digit);
        if (digits.current.length === PIN_LENGTH) return submit(digits.current);
      }),
    eraseDigit: () => checking.run(() => setDigits(digits.current.slice(0, -1))),
    promptBiometrics: promptBiometrics && (() => checking.run(() => void prompt())),
  };
}
