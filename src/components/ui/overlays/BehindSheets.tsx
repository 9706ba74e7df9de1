import { createContext, type ReactNode, use, useEffect, useState } from 'react';

import { Covered } from './Covered';

/** Changes the number of sheets over the nearest `BehindSheets`. */
const CountSheets = createContext<(change: 1 | -1) => void>(() => {});

/** Covers the screens around this sheet while it is up. */
export function useCoverScreens(isUp: boolean): void {
  const countSheets = use(CountSheets);
  useEffect(() => {
    if (!isUp) return;
    countSheets(1);
    return () => countSheets(-1);
  }, [isUp, countSheets]);
}

/** Everything that sheets cover. Each host of sheets has one in it. */
export function BehindSheets({ children }: { children: ReactNode }) {
  const [count, setCount] = useState(0);
  const [countSheets] = useState(() => (change: 1 | -1) => setCount((last) => last + change));
  return (
    <CountSheets value={countSheets}>
      <Covered isCovered={count > 0}>{children}</Covered>
    </CountSheets>
  );
}
