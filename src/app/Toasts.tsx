import { useEffect } from 'react';
import Toast from 'react-native-toast-message';

import { IsCovered } from '@/components/hooks/IsCovered';
import { toastConfig } from '@/components/ui/overlays/toastConfig';
import type { RouteParamList } from '@/navigation/routes';
import { useIsLocked } from '@/stores/auth/lockState';
import { navigationRef } from './navigationRef';

/** On these screens the user decides what to sign, so nothing may cover a part of them. */
const reviews: (keyof RouteParamList)[] = [
  'TransactionConfirmation',
  'UniversalTransactionSigning',
  'KeyregConfirm',
  'AppCallConfirm',
  'RemoteSignerTransactionReview',
];

function hideOnReview(): void {
  const route = navigationRef.isReady() && navigationRef.getCurrentRoute();
  if (route && reviews.includes(route.name)) Toast.hide();
}

/** They are outside of the `AuthGuard`, so screen readers would say them while the app is locked. */
export function Toasts() {
  useEffect(() => navigationRef.addListener('state', hideOnReview), []);
  return (
    <IsCovered value={useIsLocked()}>
      <Toast config={toastConfig} position="top" onShow={hideOnReview} />
    </IsCovered>
  );
}
