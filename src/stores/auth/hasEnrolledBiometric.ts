import { biometrics } from '@/platform/adapters';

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
