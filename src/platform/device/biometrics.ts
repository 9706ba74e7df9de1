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

/** Android refuses a prompt while another one is unanswered. */
const runExclusive = taskQueue();

/**
 * If the app leaves the screen just as a prompt should open, Android neither opens nor answers it. So it is cancelled
 * when the app returns. The returned function ends that.
 */
function cancelAfterReturn(): () => void {
  if (Platform.OS !== 'android') return () => undefined;
  const timer = new RestartableTimer();
  const cancel = () => void LocalAuthentication.cancelAuthenticate();
  const unsubscribe = onForeground(() => timer.start(cancel, ANSWER_DELAY_MS));
  return () => {
    unsubscribe();
    timer.stop();
  };
}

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

  authenticate: (prompt) =>
    runExclusive(async () => {
      const stopWatching = cancelAfterReturn();
      const result = await LocalAuthentication.authenticateAsync({
        ...prompt,
        biometricsSecurityLevel: 'strong', // Android's default also accepts face unlocks that a photograph can fool
        disableDeviceFallback: true, // the fallback is the wallet's own PIN, not the phone's passcode
      }).finally(stopWatching);
      return result.success ? { success: true } : { success: false, error: result.error };
    }),

  async getAuthType() {
    const [first] = await LocalAuthentication.supportedAuthenticationTypesAsync();
    return first === undefined ? 'none' : typeNames[first];
  },

  registerCredential: async () => null,
};
