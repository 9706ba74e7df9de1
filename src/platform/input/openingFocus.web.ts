import { type RefObject, useEffect } from 'react';

/** Milliseconds until what this covered can be focused again. */
const UNCOVERED = 50;

/** The keyboard goes on from here when this opens, and from where it was when this closes. */
export function useOpeningFocus(heading: RefObject<unknown>): void {
  useEffect(() => {
    const before = document.activeElement;
    (heading.current as HTMLElement | null)?.focus({ preventScroll: true });
    return () => {
      setTimeout(() => {
        const isLost = document.activeElement === document.body;
        if (isLost && before instanceof HTMLElement) before.focus({ preventScroll: true });
      }, UNCOVERED);
    };
  }, [heading]);
}
