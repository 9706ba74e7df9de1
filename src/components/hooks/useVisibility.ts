import { NavigationContext } from '@react-navigation/native';
import { use, useCallback, useSyncExternalStore } from 'react';

import { isInForeground, onForegroundChange } from '@/platform/runtime/foreground';
import { useIsLocked } from '@/stores/auth/lockState';

/** What stands between a person and this screen. Most need `isVisible` alone. */
export function useVisibility() {
  const navigation = use(NavigationContext);
  const watch = useCallback(
    (listener: () => void) => {
      const stops = (['focus', 'blur'] as const).map((e) => navigation?.addListener(e, listener));
      return () => stops.forEach((stop) => stop?.());
    },
    [navigation],
  );
  /** A screen stays mounted beneath the one that it opened. Outside any screen nothing covers. */
  const isFocused = useSyncExternalStore(watch, () => navigation?.isFocused() ?? true);
  /** Not so beneath a prompt of the system, be it the one that asks for a finger. */
  const isForeground = useSyncExternalStore(onForegroundChange, isInForeground);
  const isLocked = useIsLocked();
  return { isFocused, isForeground, isLocked, isVisible: isFocused && isForeground && !isLocked };
}
