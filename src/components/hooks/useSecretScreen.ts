import { useEffect, useEffectEvent, useId, useState } from 'react';
import { allowScreenCapture, preventScreenCapture } from '@/platform/device/screenCapture';
import { useDoNotDisturb } from './useDoNotDisturb';
import { useVisibility } from './useVisibility';

interface Options {
  /** Keep the secret while the app is locked. */
  keepWhileLocked?: boolean;
}

/**
 * For every screen that holds a secret, or the proof of knowing one. `forget` is called when it is left, be it
 * for another tab, and when the app locks: whoever comes next proves it anew. True while the screen is in
 * view and the phone takes no picture of it; nothing secret is shown before.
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
