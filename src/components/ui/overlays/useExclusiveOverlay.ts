import { useLayoutEffect, useState } from 'react';

/** The `performance.now()` at which the closing animation of the last overlay ends. */
let closedAt = 0;

/**
 * Returns whether an overlay may be open: it waits for the closing animation of the previous one. `closingMs` is the
 * duration of its own closing animation.
 */
export function useExclusiveOverlay(isVisible: boolean, closingMs: number): boolean {
  const [isOpen, setIsOpen] = useState(false);

  // React runs the cleanups of all overlays that close in the same render before this
  useLayoutEffect(() => {
    if (!isVisible) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let wasOpen = false;
    function open() {
      const remaining = closedAt - performance.now();
      if (remaining > 0) {
        timer = setTimeout(open, remaining);
        return;
      }
      wasOpen = true;
      setIsOpen(true);
    }
    open();
    return () => {
      clearTimeout(timer);
      setIsOpen(false);
      if (wasOpen) closedAt = performance.now() + closingMs;
    };
  }, [isVisible, closingMs]);

  return isVisible && isOpen;
}
