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
   * Resolves to whether the PIN is right, after counting a wrong one in `attempts`. Undefined if it could not be checked:
   * then the digits stay.
   */
  check: (pin: string) => Promise<boolean | undefined>;
  attempts?: PinAttempts;
  onWrong?: () => void;
  /** Resolves to whether the user was recognised. Undefined if biometrics are not available. */
  promptBiometrics?: () => Promise<boolean>;
  /** Gets the PIN, unless the user was recognised by biometrics. No other entry is possible until it has finished. */
  onPassed?: (pin?: string) => void | Promise<void>;
  /** Only of the lock screen: after each lock, the biometric prompt opens by itself again. */
  lockCount?: number;
}

export type PinEntry = ReturnType<typeof usePinEntry>;

/**
 * The state of a PIN entry with optional biometrics. The PIN is checked after its sixth digit, and can't be changed
 * meanwhile. The digits are cleared when the app goes to the background or locks.
 */
export function usePinEntry(options: PinEntryOptions) {
  const { attempts = pinAttempts, promptBiometrics, lockCount } = options;
  const isLockScreen = lockCount !== undefined;
  const digits = useRef(''); // a ref, as state only changes with the next render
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
      if (!isMounted.current) return; // the user has closed the dialog, so nothing must be authorised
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

  // Not at each return to the app: the prompt itself causes one when it closes
  const promptedAt = useRef<number>(undefined);
  const promptOnce = useEffectEvent((count: number) => {
    if (promptedAt.current !== count) void prompt();
    promptedAt.current = count;
  });
  // Not behind the lock screen: a face that is recognised to unlock the app must not authorise a transaction
  const canPrompt = promptBiometrics !== undefined && isInView && !prompting.isBusy;
  useEffect(() => {
    if (canPrompt) promptOnce(lockCount ?? 0);
  }, [canPrompt, lockCount]);

  return {
    length,
    isChecking: checking.isBusy,
    isPrompting: prompting.isBusy,
    /** Whether the last PIN entered here was wrong. Unlike `wrongPins`, this ignores other PIN entries. */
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
