import { NavigationContext } from '@react-navigation/native';
import { use, useCallback, useSyncExternalStore } from 'react';

import { isInForeground, onForegroundChange } from '@/platform/runtime/foreground';
import { useIsLocked } from '@/stores/auth/lockState';

/** Whether the user can see this screen. In most cases `isVisible` is enough. */
export function useVisibility() {
  const navigation = use(NavigationContext);
  const watch = useCallback(
    (listener: () => void) => {
      const stops = (['focus', 'blur'] as const).map((e) => navigation?.addListener(e, listener));
      return () => stops.forEach((stop) => stop?.());
    },
    [navigation],
  );
  /** Needed because screens stay mounted below others. True outside of a screen. */
  const isFocused = useSyncExternalStore(watch, () => navigation?.isFocused() ?? true);
  /** Also false while a system dialog is open, including the biometric prompt. */
  const isForeground = useSyncExternalStore(onForegroundChange, isInForeground);
  const isLocked = useIsLocked();
  return { isFocused, isForeground, isLocked, isVisible: isFocused && isForeground && !isLocked };
}
