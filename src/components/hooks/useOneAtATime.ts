import { useCallback, useRef, useState } from 'react';

/**
 * For work that must not begin again before it has ended. State changes only with the next render, so a
 * button that shows as busy doesn't stop a second fast tap: `run` does nothing while earlier work is under way. Work that gives
 * true is the last, and what began it stays busy: the screen is about to go.
 */
export function useOneAtATime() {
  const isRunning = useRef(false);
  const [isBusy, setIsBusy] = useState(false);

  const run = useCallback(async (work: () => Promise<boolean | void> | void): Promise<void> => {
    if (isRunning.current) return;
    const ending = work();
    if (!ending) return;
    isRunning.current = true;
    setIsBusy(true);
    let isLast: unknown;
    try {
      isLast = await ending;
    } finally {
      isRunning.current = isLast === true;
      setIsBusy(isRunning.current);
    }
  }, []);

  return { isBusy, run };
}
