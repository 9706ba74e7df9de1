import { useLayoutEffect, useState } from 'react';

/** The `performance.now()` at which the closing animation of the last overlay ends. */
let closedAt = 0;
let openCount = 0;

export const isOverlayOpen = (): boolean => openCount > 0;

/** Lets the next overlay wait for a closing animation that has just begun and takes this long. */
export function delayNextOverlay(closingMs: number): void {
  closedAt = performance.now() + closingMs;
}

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
      openCount += 1;
      setIsOpen(true);
    }
    open();
    return () => {
      clearTimeout(timer);
      setIsOpen(false);
      if (!wasOpen) return;
      openCount -= 1;
      delayNextOverlay(closingMs);
    };
  }, [isVisible, closingMs]);

  return isVisible && isOpen;
}
