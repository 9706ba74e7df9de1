import { createContext, type RefObject, useRef } from 'react';
import { type GestureResponderEvent, View, type ViewProps } from 'react-native';

type OnTouch = (event: GestureResponderEvent) => void;

/** The keypad sets this ref to a listener for all touches in the area. */
export const KeypadAreaContext = createContext<RefObject<OnTouch | undefined> | undefined>(
  undefined,
);

/**
 * Must contain the keypad and everything around it. On Android, all touches go to the view under the first finger. If
 * that finger rests beside the keypad, the keys get no events, and the keypad needs those of this area.
 */
export function KeypadArea(props: ViewProps) {
  const onTouch = useRef<OnTouch>(undefined);
  return (
    <KeypadAreaContext value={onTouch}>
      <View {...props} onTouchStart={(event) => onTouch.current?.(event)} />
    </KeypadAreaContext>
  );
}
