import { useEffect, useState } from 'react';

import { useVisibility } from './useVisibility';

/** In ms. Short, as the user may be waiting for a payment. */
export const RELOAD_INTERVAL = 20_000;

/**
 * A number that changes regularly while the screen is visible, to reload what the user is looking at. The component renders
 * again each time, so it can also show how old something is.
 */
export function useTicks(): number {
  const { isVisible } = useVisibility();
  const [count, setCount] = useState(0);
  useEffect(() => {
    if (!isVisible) return;
    const timer = setInterval(() => setCount((last) => last + 1), RELOAD_INTERVAL);
    return () => clearInterval(timer);
  }, [isVisible]);
  return count;
}
