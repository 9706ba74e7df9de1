import { type ReactNode, useEffect } from 'react';
import { createStore, useStore } from 'zustand';

import { Covered } from './Covered';

const openSheets = createStore(() => ({ count: 0 }));

/** Counts a sheet among the open ones while it is up. */
export function useCoverScreens(isUp: boolean): void {
  useEffect(() => {
    if (!isUp) return;
    openSheets.setState(({ count }) => ({ count: count + 1 }));
    return () => openSheets.setState(({ count }) => ({ count: count - 1 }));
  }, [isUp]);
}

/** Everything that sheets cover. */
export function BehindSheets({ children }: { children: ReactNode }) {
  const isCovered = useStore(openSheets, ({ count }) => count > 0);
  return <Covered isCovered={isCovered}>{children}</Covered>;
}
