import { useCallback, useLayoutEffect, useRef } from 'react';

/** A function that stays the same, for memoised rows, and does what the latest one given does. */
export function useStableCallback<Args extends unknown[]>(callback?: (...args: Args) => void) {
  const latest = useRef(callback);
  useLayoutEffect(() => {
    latest.current = callback;
  });
  return useCallback((...args: Args) => latest.current?.(...args), []);
}
