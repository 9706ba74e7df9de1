/*
 * Authorises a signing by finger or face, or by PIN, and reports it through `onSuccess`. On mount
 * it prompts for biometrics by itself if the phone and the user's setting allow them; the returned
 * object gives the PIN sheet its state and both ways in. `isShown` makes an answer that arrives
 * after unmounting authorise nothing.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { usePinAttempts } from '@/components/pin/usePinAttempts';
import type { PinSheetState } from '@/components/signing/transaction/PinSheet';
import { biometrics } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { MAX_PIN_ATTEMPTS, pinAttempts } from '@/services/keyStore/pin/PinAttempts';

/** One showing of the authorisation. */
export function useSignerAuth(onSuccess: (pin?: string) => void) {
  const { wrongPins, isLockedOut } = usePinAttempts();
  const [biometricAvailable, setBiometricAvailable] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  // A ref and not state: a second call within the same render has to see the change at once, or
  // two system prompts would open.
  const isPrompting = useRef(false);
  const isShown = useRef(false);

  async function recognise(): Promise<void> {
    if (isPrompting.current) return;
    isPrompting.current = true;
    setProblem(null);
    try {
      const { success } = await biometrics.authenticate({
        promptMessage: 'Authenticate to sign transactions',
        fallbackLabel: 'Use PIN',
        cancelLabel: 'Cancel',
        requireConfirmation: false,
      });
      // A prompt that ends without success sets no problem; only a thrown error does.
      if (success && isShown.current) onSuccess();
    } catch (error) {
      console.error('Biometric auth error:', error);
      setProblem('Biometric authentication failed');
    } finally {
      isPrompting.current = false;
    }
  }

  // The effect below runs once per mount, yet through this event it calls the latest `recognise`
  // and so the current `onSuccess`.
  const offerBiometrics = useEffectEvent(recognise);
  useEffect(() => {
    // Set here and not as the ref's initial value, so that it comes back on when React runs the
    // effect again after its cleanup, as Strict Mode does in development.
    isShown.current = true;
    void canRecognise().then((isAvailable) => {
      if (!isShown.current || !isAvailable) return;
      setBiometricAvailable(true);
      void offerBiometrics();
    });
    return () => {
      isShown.current = false;
    };
  }, []);

  const state: PinSheetState = {
    isLocked: isLockedOut,
    pinAttempts: wrongPins,
    maxPinAttempts: MAX_PIN_ATTEMPTS,
    biometricAvailable,
    ledgerError: problem,
  };
  return {
    state,
    recognise,
    async enterPin(pin: string): Promise<boolean> {
      const isRight = await pinAttempts.check(() => AccountSecureStorage.verifyPin(pin));
      if (!isShown.current) return true; // cancelled meanwhile: nothing is authorised
      if (isRight) onSuccess(pin);
      return isRight;
    },
  };
}

async function canRecognise(): Promise<boolean> {
  try {
    const { available, enrolled } = await biometrics.getCapability();
    return available && enrolled && (await AccountSecureStorage.isBiometricEnabled());
  } catch {
    // A failed query counts as no biometrics, which leaves the PIN. The caller handles no
    // rejection, so it has to end here.
    return false;
  }
}
