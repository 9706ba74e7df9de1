import { NavigationContext } from '@react-navigation/native';
import { use, useCallback, useSyncExternalStore } from 'react';

/** Whether no other screen is above this one, as screens stay mounted below others. True outside of a screen. */
export function useScreenFocus(): boolean {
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
