import { useCallback, useRef, useState } from 'react';

/**
 * For work that must not begin again before it has ended. Two fast taps may come between two drawings, so that
 * a button that is drawn as busy is not enough: `run` does nothing while earlier work is under way.
 */
export function useOneAtATime() {
  const isRunning = useRef(false);
  const [isBusy, setIsBusy] = useState(false);

  const run = useCallback(async (work: () => Promise<void> | void): Promise<void> => {
    if (isRunning.current) return;
    const ending = work();
    if (!ending) return;
    isRunning.current = true;
    setIsBusy(true);
    try {
      await ending;
    } finally {
      isRunning.current = false;
      setIsBusy(false);
    }
  }, []);

  return { isBusy, run };
}
