import { useSyncExternalStore } from 'react';

import { isInForeground, onForegroundChange } from '@/platform/runtime/foreground';
import { useIsLocked } from '@/stores/auth/lockState';
import { useScreenFocus } from './useScreenFocus';

/** Whether the user can see this screen. In most cases `isVisible` is enough. */
export function useVisibility() {
  const isFocused = useScreenFocus();
  /** Also false while a system dialog is open, including the biometric prompt. */
  const isForeground = useSyncExternalStore(onForegroundChange, isInForeground);
  const isLocked = useIsLocked();
  return { isFocused, isForeground, isLocked, isVisible: isFocused && isForeground && !isLocked };
}
