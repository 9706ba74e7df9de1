import { createContext, type ReactNode, use, useEffect, useState } from 'react';

import { InertView } from './InertView';

/** Changes the number of sheets over the nearest `SheetBackground`. */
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
export function SheetBackground({ children }: { children: ReactNode }) {
  const [count, setCount] = useState(0);
  const [countSheets] = useState(() => (change: 1 | -1) => setCount((last) => last + change));
  return (
    <CountSheets value={countSheets}>
      <InertView isCovered={count > 0}>{children}</InertView>
    </CountSheets>
  );
}
