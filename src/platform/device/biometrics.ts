import * as LocalAuthentication from 'expo-local-authentication';
import type { Biometrics, BiometricType } from '@/platform/types';

const typeNames: Record<LocalAuthentication.AuthenticationType, BiometricType> = {
  [LocalAuthentication.AuthenticationType.FINGERPRINT]: 'fingerprint',
  [LocalAuthentication.AuthenticationType.FACIAL_RECOGNITION]: 'face',
  [LocalAuthentication.AuthenticationType.IRIS]: 'iris',
};

export const biometrics: Biometrics = {
  async getCapability() {
    const [available, enrolled, level] = await Promise.all([
      LocalAuthentication.hasHardwareAsync(),
      LocalAuthentication.isEnrolledAsync(),
      LocalAuthentication.getEnrolledLevelAsync(),
    ]);
    const isWeakOnly = level === LocalAuthentication.SecurityLevel.BIOMETRIC_WEAK;
    return { available, enrolled: enrolled && !isWeakOnly };
  },

  async authenticate(prompt) {
    const result = await LocalAuthentication.authenticateAsync({
      ...prompt,
      biometricsSecurityLevel: 'strong', // Android's default also accepts face unlocks that a photograph can fool
      disableDeviceFallback: true, // the fallback is the wallet's own PIN, not the phone's passcode
    });
    return result.success ? { success: true } : { success: false, error: result.error };
  },

  async getAuthType() {
    const [first] = await LocalAuthentication.supportedAuthenticationTypesAsync();
    return first === undefined ? 'none' : typeNames[first];
  },

  registerCredential: async () => null,
};
