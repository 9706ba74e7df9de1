import { useEffect, useState } from 'react';

/** In ms. Whoever looks at their money or their payments may be waiting for some. */
const RELOAD_INTERVAL = 20_000;

/** Another number every now and then, for what is to be asked for again while somebody looks at it. */
export function useTicks(): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setCount((last) => last + 1), RELOAD_INTERVAL);
    return () => clearInterval(timer);
  }, []);
  return count;
}
