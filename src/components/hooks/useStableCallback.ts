import { useCallback, useLayoutEffect, useRef } from 'react';

/** Returns a function that never changes, for memoised rows. It calls the latest callback. */
export function useStableCallback<Args extends unknown[]>(callback?: (...args: Args) => void) {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Args) => latest.current?.(...args), []);
}
