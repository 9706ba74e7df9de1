import { type RefObject, useEffect } from 'react';

/** The keyboard goes on from here when this opens, and from where it was when this closes. */
export function useOpeningFocus(heading: RefObject<unknown>): void {
  useEffect(() => {
    const before = document.activeElement;
    (heading.current as HTMLElement | null)?.focus({ preventScroll: true });
    return () => {
      // What this covered can be focused again only once that is drawn
      setTimeout(() => {
        const isLost = document.activeElement === document.body;
        if (isLost && before instanceof HTMLElement) before.focus({ preventScroll: true });
      });
    };
  }, [heading]);
}
