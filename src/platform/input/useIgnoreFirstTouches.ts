import { useLayoutEffect } from 'react';
import { ignoreFirstTouches } from './ignoreFirstTouches';

let keypads = 0;

/**
 * For what a keypad lies above, if there is one: names arrive there and screens load while somebody types a PIN,
 * which may have the same digit twice.
 */
export function startBeneathKeypads(): void {
  if (keypads === 0) ignoreFirstTouches();
}

/**
 * For whatever opens over something else: a double tap on what opened it, or closed it again, presses nothing
 * more. `what` tells one content from the next; undefined is none.
 */
export function useIgnoreFirstTouches(what: string | undefined, start = startBeneathKeypads): void {
  useLayoutEffect(() => {
    if (what === undefined) return;
    start();
    return start;
  }, [what, start]);
}

/** For a keypad, above which only dialogs open. */
export function useKeypadMoment(): void {
  useLayoutEffect(() => {
    keypads += 1;
    ignoreFirstTouches();
    return () => {
      keypads -= 1;
      ignoreFirstTouches();
    };
  }, []);
}
