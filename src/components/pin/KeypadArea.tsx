import { createContext, type RefObject, useRef } from 'react';
import { type GestureResponderEvent, View, type ViewProps } from 'react-native';

type OnTouch = (event: GestureResponderEvent) => void;

/** Where a keypad leaves what it does about fingers that come down anywhere around it. */
export const KeypadAreaContext = createContext<RefObject<OnTouch | undefined> | undefined>(
  undefined,
);

/**
 * Stands around a keypad and all that can be touched beside it. Android tells whatever lies under the first finger of
 * all others: while that one rests beside the keys, they hear nothing.
 */
export function KeypadArea(props: ViewProps) {
  const onTouch = useRef<OnTouch>(undefined);
  return (
    <KeypadAreaContext value={onTouch}>
      <View {...props} onTouchStart={(event) => onTouch.current?.(event)} />
    </KeypadAreaContext>
  );
}
