import { biometrics } from '@/platform/adapters';
import type { BiometricAuthResult, BiometricPrompt } from '@/platform/types';
import { AccountSecureStorage } from './AccountSecureStorage';

export type BiometricObstacle = 'noScanner' | 'notEnrolled' | 'denied';

/** Why the wallet can't recognise the user by a fingerprint or face. Undefined if it can. */
export async function findBiometricObstacle(): Promise<BiometricObstacle | undefined> {
  try {
    const { available, enrolled, isDenied } = await biometrics.getCapability();
    if (available) return enrolled ? undefined : 'notEnrolled';
    return isDenied ? 'denied' : 'noScanner';
  } catch (error) {
    console.warn('Failed to check biometric availability:', error);
    return 'noScanner';
  }
}

/** Whether a fingerprint or face is enrolled on this device. False if that can't be found out. */
export const hasEnrolledBiometric = async (): Promise<boolean> =>
  (await findBiometricObstacle()) === undefined;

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
