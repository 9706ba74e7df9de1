import { useEffect, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { onForeground } from '@/platform/runtime/foreground';
import { useAuth } from '@/stores/auth/AuthProvider';
import { type BiometricObstacle, findBiometricObstacle } from '@/services/keyStore/biometrics';

/** Whether a fingerprint or face can be used on this device. False until that has been checked. */
export function useBiometrics(): { isAvailable: boolean; obstacle?: BiometricObstacle } {
  const [state, setState] = useState<ReturnType<typeof useBiometrics>>({ isAvailable: false });
  useEffect(() => {
    const check = async () => {
      const obstacle = await findBiometricObstacle();
      setState({ isAvailable: !obstacle, obstacle });
    };
    void check();
    return onForeground(() => void check()); // the user may have changed that in the phone's settings
  }, []);
  return state;
}

const onlyPin = '.\n\nFrom now on, only your PIN opens the wallet.';

export function useBiometricSwitch() {
  const { authState, enableBiometrics } = useAuth();
  const biometrics = useBiometrics();

  const change = async (isOn: boolean) => {
    try {
      await enableBiometrics(isOn);
      const needsPin = !isOn && authState.hasPin;
      showDialog(
        'Success',
        `Biometric authentication has been ${isOn ? 'enabled' : 'disabled'}${needsPin ? onlyPin : ''}`,
      );
    } catch (error) {
      const message = error instanceof Error ? error.message : '';
      showDialog('Error', message || 'Failed to update biometric setting');
    }
  };

  return { ...biometrics, isOn: authState.biometricEnabled, change };
}
