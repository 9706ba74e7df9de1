import { useEffect, useEffectEvent, useRef, useState } from 'react';

import type { PinSheetState } from '@/components/signing/transaction/PinSheet';
import { biometrics } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';

const MAX_ATTEMPTS = 5;
const LOCKOUT_MS = 30_000;

/** One showing of the authorisation: its attempts are forgotten with it. */
export function useSignerAuth(onSuccess: (pin?: string) => void) {
  const [pinAttempts, setPinAttempts] = useState(0);
  const [biometricAvailable, setBiometricAvailable] = useState(false);
  const [problem, setProblem] = useState<string | null>(null);
  const isPrompting = useRef(false);
  const isShown = useRef(false);
  const isLocked = pinAttempts >= MAX_ATTEMPTS;

  useEffect(() => {
    if (!isLocked) return;
    const timer = setTimeout(() => setPinAttempts(0), LOCKOUT_MS);
    return () => clearTimeout(timer);
  }, [isLocked]);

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
      if (success && isShown.current) onSuccess();
    } catch (error) {
      console.error('Biometric auth error:', error);
      setProblem('Biometric authentication failed');
    } finally {
      isPrompting.current = false;
    }
  }

  const offerBiometrics = useEffectEvent(recognise);
  useEffect(() => {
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
    isLocked,
    pinAttempts,
    maxPinAttempts: MAX_ATTEMPTS,
    biometricAvailable,
    ledgerError: problem,
  };
  return {
    state,
    recognise,
    async enterPin(pin: string): Promise<boolean> {
      const isRight = await AccountSecureStorage.verifyPin(pin);
      if (!isShown.current) return true; // cancelled meanwhile: nothing is authorised
      if (isRight) onSuccess(pin);
      else setPinAttempts((attempts) => attempts + 1);
      return isRight;
    },
  };
}

async function canRecognise(): Promise<boolean> {
  try {
    const { available, enrolled } = await biometrics.getCapability();
    return available && enrolled && (await AccountSecureStorage.isBiometricEnabled());
  } catch {
    return false;
  }
}
