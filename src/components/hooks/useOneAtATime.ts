import { useCallback, useRef, useState } from 'react';

/**
 * `run` does nothing while earlier work is running. Disabling the button isn't enough: state only changes with the next
 * render, and a second fast tap can come before that. If the work returns true, `isBusy` stays true, for screens that are
 * about to close.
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
