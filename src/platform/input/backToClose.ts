import { useEffect, useEffectEvent } from 'react';
import { BackHandler } from 'react-native';

/** While active, Android's back button calls `onClose` instead of leaving the screen. */
export function useBackToClose(isActive: boolean, onClose: () => void): void {
  const close = useEffectEvent(() => {
    onClose();
    return true;
  });

  useEffect(() => {
    if (!isActive) return;
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => close());
    return () => subscription.remove();
  }, [isActive]);
}
