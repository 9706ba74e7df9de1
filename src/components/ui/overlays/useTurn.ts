import { useLayoutEffect, useState } from 'react';

/** When the last overlay that closed has gone, by the clock of `performance`. */
let clearAt = 0;

/**
 * An overlay that is wanted opens once the one before has gone, which takes that one so many milliseconds. True while it
 * may be up.
 */
export function useTurn(isWanted: boolean, leaving: number): boolean {
  const [isUp, setIsUp] = useState(false);

  // What closes in the same drawing says so before this runs
  useLayoutEffect(() => {
    if (!isWanted) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let wasUp = false;
    function open() {
      const rest = clearAt - performance.now();
      if (rest > 0) {
        timer = setTimeout(open, rest);
        return;
      }
      wasUp = true;
      setIsUp(true);
    }
    open();
    return () => {
      clearTimeout(timer);
      setIsUp(false);
      if (wasUp) clearAt = performance.now() + leaving;
    };
  }, [isWanted, leaving]);

  return isWanted && isUp;
}
