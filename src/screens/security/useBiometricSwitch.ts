import { useEffect, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { onForeground } from '@/platform/runtime/foreground';
import { useAuth } from '@/stores/auth/AuthProvider';
import { hasEnrolledBiometric } from '@/services/keyStore/biometrics';

/** Whether this device can tell its user by finger or face; false until that is known. */
export function useBiometricsAvailable(): boolean {
  const [isAvailable, setIsAvailable] = useState(false);
  useEffect(() => {
    const look = () => void hasEnrolledBiometric().then(setIsAvailable);
    look();
    return onForeground(look); // perhaps from the settings of the phone, with a finger more
  }, []);
  return isAvailable;
}

export function useBiometricSwitch() {
  const { authState, enableBiometrics } = useAuth();
  const isAvailable = useBiometricsAvailable();

  const change = async (isOn: boolean) => {
    try {
      await enableBiometrics(isOn);
      showDialog('Success', `Biometric authentication has been ${isOn ? 'enabled' : 'disabled'}`);
    } catch (error) {
      const message = error instanceof Error ? error.message : '';
      showDialog('Error', message || 'Failed to update biometric setting');
    }
  };

  return { isAvailable, isOn: authState.biometricEnabled, change };
}
