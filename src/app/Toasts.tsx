import Toast from 'react-native-toast-message';

import { IsCovered } from '@/components/hooks/IsCovered';
import { toastConfig } from '@/components/ui/overlays/toastConfig';
import { useIsLocked } from '@/stores/auth/lockState';

/** They are outside of the `AuthGuard`, so screen readers would say them while the app is locked. */
export function Toasts() {
  return (
    <IsCovered value={useIsLocked()}>
      <Toast config={toastConfig} position="top" />
    </IsCovered>
  );
}
