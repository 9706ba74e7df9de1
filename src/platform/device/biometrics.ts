import * as LocalAuthentication from 'expo-local-authentication';
import { Platform } from 'react-native';

import { onForeground } from '@/platform/runtime/foreground';
import type { Biometrics, BiometricType } from '@/platform/types';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { taskQueue } from '@/utils/async/taskQueue';

/** The answer of a prompt that has just closed may come after the app has returned to the foreground. */
const ANSWER_DELAY_MS = 1_000;

const typeNames: Record<LocalAuthentication.AuthenticationType, BiometricType> = {
  [LocalAuthentication.AuthenticationType.FINGERPRINT]: 'fingerprint',
  [LocalAuthentication.AuthenticationType.FACIAL_RECOGNITION]: 'face',
  [LocalAuthentication.AuthenticationType.IRIS]: 'iris',
};

const runExclusive = taskQueue();

/**
 * If the app leaves the screen just as a prompt should open, Android neither opens nor answers it, and refuses all
 * others until it is cancelled. This is done when the app returns, and the next prompt waits for it.
 */
const untilAnswered = <T>(ask: () => Promise<T>): Promise<T> =>
  runExclusive(async () => {
    const timer = new RestartableTimer();
    const cancel = () => void LocalAuthentication.cancelAuthenticate();
    const unsubscribe = onForeground(() => timer.start(cancel, ANSWER_DELAY_MS));
    try {
      return await ask();
    } finally {
      unsubscribe();
      timer.stop();
    }
  });

export const biometrics: Biometrics = {
  async getCapability() {
    const [available, enrolled, level] = await Promise.all([
      LocalAuthentication.hasHardwareAsync(),
      LocalAuthentication.isEnrolledAsync(),
      LocalAuthentication.getEnrolledLevelAsync(),
    ]);
    const isWeakOnly = level === LocalAuthentication.SecurityLevel.BIOMETRIC_WEAK;
    const isDenied = !available && (await biometrics.getAuthType()) !== 'none';
    return { available, enrolled: enrolled && !isWeakOnly, isDenied };
  },

  async authenticate(prompt) {
    const ask = () =>
      LocalAuthentication.authenticateAsync({
        ...prompt,
        biometricsSecurityLevel: 'strong', // Android's default also accepts face unlocks that a photograph can fool
        disableDeviceFallback: true, // the fallback is the wallet's own PIN, not the phone's passcode
      });
    const result = await (Platform.OS === 'android' ? untilAnswered(ask) : ask());
    return result.success ? { success: true } : { success: false, error: result.error };
  },

  async getAuthType() {
    const [first] = await LocalAuthentication.supportedAuthenticationTypesAsync();
    return first === undefined ? 'none' : typeNames[first];
  },

  registerCredential: async () => null,
};
