import { useEffect, useEffectEvent } from 'react';
import type { ViewProps } from 'react-native';

/** Calls `onTyping` on every key press. */
export function useTyping(onTyping: () => void): ViewProps {
  const onKeyDown = useEffectEvent(onTyping);
  useEffect(() => {
    const listener = () => onKeyDown();
    document.addEventListener('keydown', listener, true);
    return () => document.removeEventListener('keydown', listener, true);
  }, []);
  return {};
}
