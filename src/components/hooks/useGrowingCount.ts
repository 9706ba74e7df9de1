import { startTransition, useEffect, useState } from 'react';

const STEP = 2;

/**
 * Increases from `first` to `count` by a few per frame, because rendering many rows or cards at once would block a slow
 * phone.
 */
export function useGrowingCount(count: number, first = 0): number {
  const [rendered, setRendered] = useState<number>();
  const current = Math.min(rendered === undefined ? first : rendered + STEP, count);
  useEffect(() => {
    const frame = requestAnimationFrame(() => startTransition(() => setRendered(current)));
    return () => cancelAnimationFrame(frame);
  }, [current]);
  return current;
}
