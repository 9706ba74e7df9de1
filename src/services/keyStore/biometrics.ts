import { biometrics } from '@/platform/adapters';
import type { BiometricAuthResult, BiometricPrompt } from '@/platform/types';
import { AccountSecureStorage } from './AccountSecureStorage';

/** Whether a fingerprint or face is enrolled on this device. False if that can't be found out. */
export async function hasEnrolledBiometric(): Promise<boolean> {
  try {
    const { available, enrolled } = await biometrics.getCapability();
    return available && enrolled;
  } catch (error) {
    console.warn('Failed to check biometric availability:', error);
    return false;
  }
}

/** Checks both the app's setting and the device: the setting stays on when the last fingerprint is removed. */
export async function canAskForBiometrics(): Promise<boolean> {
  return (await AccountSecureStorage.isBiometricEnabled()) && hasEnrolledBiometric();
}

/** The prompt that unlocks the app and authorises signatures. The PIN can always be used instead. */
export const showBiometricPrompt = (
  promptMessage: string,
  options?: Pick<BiometricPrompt, 'requireConfirmation'>,
): Promise<BiometricAuthResult> =>
  biometrics.authenticate({
    promptMessage,
    fallbackLabel: 'Use PIN',
    cancelLabel: 'Cancel',
    ...options,
  });

/** Shows a biometric prompt and returns whether the user was recognised. */
export async function askForBiometrics(promptMessage: string): Promise<boolean> {
  if (!(await hasEnrolledBiometric())) return false;
  return (await showBiometricPrompt(promptMessage, { requireConfirmation: false })).success;
}
