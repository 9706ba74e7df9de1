import { createContext, type ReactNode, use, useEffect, useState } from 'react';

import { InertView } from './InertView';

/** Changes the number of open sheets above the nearest `SheetBackground`. */
const CountSheets = createContext<(change: 1 | -1) => void>(() => {});

/** Makes the screens below this sheet inert while it is open. */
export function useInertBackground(isOpen: boolean): void {
  const countSheets = use(CountSheets);
  useEffect(() => {
    if (!isOpen) return;
    countSheets(1);
    return () => countSheets(-1);
  }, [isOpen, countSheets]);
}

/** Contains the screens that sheets can cover. Every `BottomSheetModalProvider` needs one. */
export function SheetBackground({ children }: { children: ReactNode }) {
  const [count, setCount] = useState(0);
  const [countSheets] = useState(() => (change: 1 | -1) => setCount((last) => last + change));
  return (
    <CountSheets value={countSheets}>
      <InertView isCovered={count > 0}>{children}</InertView>
    </CountSheets>
  );
}
