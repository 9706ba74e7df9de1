import { biometrics } from '@/platform/adapters';
import { AccountSecureStorage } from './AccountSecureStorage';

/** Whether this device has a scanner and knows a finger or face; a failed query counts as no. */
export async function hasEnrolledBiometric(): Promise<boolean> {
  try {
    const { available, enrolled } = await biometrics.getCapability();
    return available && enrolled;
  } catch (error) {
    console.warn('Failed to check biometric availability:', error);
    return false;
  }
}

/** The app's own setting stays on when the phone's fingers and faces are removed. */
export async function canAskForBiometrics(): Promise<boolean> {
  return (await AccountSecureStorage.isBiometricEnabled()) && hasEnrolledBiometric();
}

/** Whether the phone knows who holds it. */
export async function askForBiometrics(promptMessage: string): Promise<boolean> {
  if (!(await hasEnrolledBiometric())) return false;
  const prompt = { promptMessage, fallbackLabel: 'Use PIN', cancelLabel: 'Cancel' };
  return (await biometrics.authenticate({ ...prompt, requireConfirmation: false })).success;
}
