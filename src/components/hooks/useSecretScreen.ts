import { useEffect, useEffectEvent, useId, useState } from 'react';
import { allowScreenCapture, preventScreenCapture } from '@/platform/device/screenCapture';
import { useDoNotDisturb } from './useDoNotDisturb';
import { useVisibility } from './useVisibility';

interface Options {
  /** Keep the secret while the app is locked. */
  outlivesLock?: boolean;
}

/**
 * For every screen that holds a secret, or the proof of knowing one. `forget` is called when it is left, be it
 * for another tab, and when the app locks: whoever comes next proves it anew. True while the screen is in
 * view and the phone takes no picture of it; nothing secret is shown before.
 */
export function useSecretScreen(forget?: () => void, { outlivesLock }: Options = {}): boolean {
  const owner = useId();
  const { isFocused, isLocked } = useVisibility();
  const isInView = isFocused && (outlivesLock || !isLocked);
  const [isHidden, setIsHidden] = useState(false);
  useDoNotDisturb(isInView);

  const leave = useEffectEvent(() => {
    setIsHidden(false);
    forget?.();
  });
  useEffect(() => {
    if (!isInView) return;
    let isStill = true;
    void preventScreenCapture(owner).then(() => isStill && setIsHidden(true));
    return () => {
      isStill = false;
      void allowScreenCapture(owner);
      leave();
    };
  }, [isInView, owner]);

  return isInView && isHidden;
}
