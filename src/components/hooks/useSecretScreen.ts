import { useEffect, useEffectEvent, useId, useState } from 'react';
import { allowScreenCapture, preventScreenCapture } from '@/platform/device/screenCapture';
import { useDoNotDisturb } from './useDoNotDisturb';
import { useVisibility } from './useVisibility';

interface Options {
  /** Keep the secret while the app is locked. */
  keepWhileLocked?: boolean;
}

/**
 * For every screen with a secret, or that is only open because the user has entered the PIN. `forget` is called when the
 * user leaves the screen or its tab, and when the app locks. Returns true while the screen is visible and screenshots are
 * prevented: only show the secret then.
 */
export function useSecretScreen(forget?: () => void, { keepWhileLocked }: Options = {}): boolean {
  const owner = useId();
  const { isFocused, isLocked } = useVisibility();
  const isInView = isFocused && (keepWhileLocked || !isLocked);
  const [isCapturePrevented, setIsCapturePrevented] = useState(false);
  useDoNotDisturb(isInView);

  const leave = useEffectEvent(() => {
    setIsCapturePrevented(false);
    forget?.();
  });
  useEffect(() => {
    if (!isInView) return;
    let isMounted = true;
    void preventScreenCapture(owner).then(() => isMounted && setIsCapturePrevented(true));
    return () => {
      isMounted = false;
      void allowScreenCapture(owner);
      leave();
    };
  }, [isInView, owner]);

  return isInView && isCapturePrevented;
}
