import { useEffect, useState } from 'react';

/** What is over sooner needs no notice: it would only flash. */
const DELAY = 500;

/** Whether something has been going on for a while. */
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
