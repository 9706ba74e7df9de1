import { useEffect, useState } from 'react';

/** Another number after each period, while the component is mounted. */
export function useTicks(period: number): number {
  const [count, setCount] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setCount((last) => last + 1), period);
    return () => clearInterval(timer);
  }, [period]);
  return count;
}
