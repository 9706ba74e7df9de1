import { useEffect, useState } from 'react';

/** In ms. Short, as the user may be waiting for a payment. */
const RELOAD_INTERVAL = 20_000;

/** A counter that increases regularly. Use it as a dependency of effects that reload data. */
export function useTicks(): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setCount((last) => last + 1), RELOAD_INTERVAL);
    return () => clearInterval(timer);
  }, []);
  return count;
}
