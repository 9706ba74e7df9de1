import { useIsFocused } from '@react-navigation/native';
import { useSyncExternalStore } from 'react';
import { AppState } from 'react-native';

import { isInFront } from '@/platform/runtime/foreground';
import { useIsLocked } from '@/stores/auth/lockState';

function watchAppState(listener: () => void): () => void {
  const subscription = AppState.addEventListener('change', listener);
  return () => subscription.remove();
}

/** Whether a person can see this screen now. */
export function useIsInView(): boolean {
  const isFocused = useIsFocused();
  const isCovered = useIsLocked();
  return useSyncExternalStore(watchAppState, isInFront) && isFocused && !isCovered;
}
