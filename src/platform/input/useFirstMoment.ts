import { useLayoutEffect } from 'react';
import { startFirstMoment } from './firstMoment';

/**
 * For whatever opens over something else: a double tap on what opened it, or closed it again, presses nothing
 * more. `what` tells one content from the next; undefined is none.
 */
export function useFirstMoment(what: string | undefined): void {
  useLayoutEffect(() => {
    if (what === undefined) return;
    startFirstMoment();
    return startFirstMoment;
  }, [what]);
}
