import { createContext, type RefObject, useRef } from 'react';
import { type GestureResponderEvent, View, type ViewProps } from 'react-native';

type OnTouch = (event: GestureResponderEvent) => void;

/** The keypad sets this ref to a listener for all touches in the area. */
export const KeypadAreaContext = createContext<RefObject<OnTouch | undefined> | undefined>(
  undefined,
);

/**
 * Must contain the keypad and everything around it, because some touches of a second finger don't reach the keys, and the
 * keypad needs those of this area. On Android, all touches go to the view under the first finger, which may rest beside
 * the keypad. On iOS, a modal takes the touch of every further finger.
 */
export function KeypadArea(props: ViewProps) {
  const onTouch = useRef<OnTouch>(undefined);
  return (
    <KeypadAreaContext value={onTouch}>
      <View {...props} onTouchStart={(event) => onTouch.current?.(event)} />
    </KeypadAreaContext>
  );
}
