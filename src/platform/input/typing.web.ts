import { useEffect, useEffectEvent } from 'react';
import type { ViewProps } from 'react-native';

/** Tells of every key that is pressed. */
export function useTyping(onTyping: () => void): ViewProps {
  const onKeyDown = useEffectEvent(onTyping);
  useEffect(() => {
    const listener = () => onKeyDown();
    document.addEventListener('keydown', listener, true);
    return () => document.removeEventListener('keydown', listener, true);
  }, []);
  return {};
}
