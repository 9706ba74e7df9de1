import { useEffect, useEffectEvent } from 'react';
import type { ViewProps } from 'react-native';

/** Calls `onInput` on every key press. */
export function useTouchlessInput(onInput: () => void): ViewProps {
  const onKeyDown = useEffectEvent(onInput);
  useEffect(() => {
    const listener = () => onKeyDown();
    document.addEventListener('keydown', listener, true);
    return () => document.removeEventListener('keydown', listener, true);
  }, []);
  return {};
}
