import { useEffect } from 'react';
import { createStore, useStore } from 'zustand';
import { useScreenFocus } from '@/components/hooks/useScreenFocus';

const visibleCount = createStore(() => 0);

/** For what is dark at the top of the screen in every theme, such as a camera picture: makes the clock light. */
export function DarkTop() {
  const isFocused = useScreenFocus();
  useEffect(() => {
    if (!isFocused) return;
    visibleCount.setState((count) => count + 1);
    return () => visibleCount.setState((count) => count - 1);
  }, [isFocused]);
  return null;
}

/** Whether there is a `DarkTop` on the visible page. */
export const useHasDarkTop = () => useStore(visibleCount, (count) => count > 0);
