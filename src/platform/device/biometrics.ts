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
    const isWeak = level === LocalAuthentication.SecurityLevel.BIOMETRIC_WEAK;
    return { available, enrolled: enrolled && !isWeak };
  },

  async authenticate(prompt) {
    const result = await LocalAuthentication.authenticateAsync({
      ...prompt,
      biometricsSecurityLevel: 'strong', // Android's default also takes a photograph of the face
      disableDeviceFallback: true, // who doesn't pass enters the wallet's own PIN, not the phone's
    });
    return result.success ? { success: true } : { success: false, error: result.error };
  },

  async getAuthType() {
    const [first] = await LocalAuthentication.supportedAuthenticationTypesAsync();
    return first === undefined ? 'none' : typeNames[first];
  },

  registerCredential: async () => null,
};
