import { useEffect, useState } from 'react';

/** In ms. */
const DELAY = 500;

/** Whether something has been running for a while. Use it for progress indicators that would otherwise only flash. */
export function useTakesLong(isRunning: boolean): boolean {
  const [isDelayOver, setIsDelayOver] = useState(false);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setTimeout(() => setIsDelayOver(true), DELAY);
    return () => {
      clearTimeout(timer);
      setIsDelayOver(false);
    };
  }, [isRunning]);
  return isRunning && isDelayOver;
}
