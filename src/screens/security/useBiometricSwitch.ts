import { useEffect, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { onForeground } from '@/platform/runtime/foreground';
import { useAuth } from '@/stores/auth/AuthProvider';
import { hasEnrolledBiometric } from '@/services/keyStore/biometrics';

/** Whether a fingerprint or face is enrolled on this device. False until that has been checked. */
export function useBiometricsAvailable(): boolean {
  const [isAvailable, setIsAvailable] = useState(false);
  useEffect(() => {
    const check = () => void hasEnrolledBiometric().then(setIsAvailable);
    check();
    return onForeground(check); // the user may have enrolled a fingerprint in the phone's settings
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
