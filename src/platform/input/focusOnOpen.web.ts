import { type RefObject, useEffect } from 'react';

/** Milliseconds until the content below can be focused again. */
const RESTORE_FOCUS_DELAY = 50;

/** Moves the focus to the heading when the view opens, and back to where it was when the view closes. */
export function useFocusOnOpen(heading: RefObject<unknown>): void {
  useEffect(() => {
    const before = document.activeElement;
    (heading.current as HTMLElement | null)?.focus({ preventScroll: true });
    return () => {
      setTimeout(() => {
        const isLost = document.activeElement === document.body;
        if (isLost && before instanceof HTMLElement) before.focus({ preventScroll: true });
      }, RESTORE_FOCUS_DELAY);
    };
  }, [heading]);
}
