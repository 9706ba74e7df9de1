import { useEffect, useState } from 'react';

/**
 * Whether something has been running for a while, by default half a second. Use it for progress indicators that would
 * otherwise only flash.
 */
export function useTakesLong(isRunning: boolean, delayMs = 500): boolean {
  const [isDelayOver, setIsDelayOver] = useState(false);
  useEffect(() => {
    if (!isRunning) return;
    const timer = setTimeout(() => setIsDelayOver(true), delayMs);
    return () => {
      clearTimeout(timer);
      setIsDelayOver(false);
    };
  }, [isRunning, delayMs]);
  return isRunning && isDelayOver;
}
