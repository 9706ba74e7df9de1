import { NavigationContext } from '@react-navigation/native';
import { use, useCallback, useSyncExternalStore } from 'react';

/** A screen stays mounted beneath the one that it opened. Outside any screen nothing covers. */
export function useIsOnScreen(): boolean {
  const navigation = use(NavigationContext);
  const watch = useCallback(
    (listener: () => void) => {
      const stops = (['focus', 'blur'] as const).map((e) => navigation?.addListener(e, listener));
      return () => stops.forEach((stop) => stop?.());
    },
    [navigation],
  );
  return useSyncExternalStore(watch, () => navigation?.isFocused() ?? true);
}
