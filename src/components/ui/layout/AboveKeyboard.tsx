import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useDerivedValue } from 'react-native-reanimated';

import { useKeyboardTop } from '@/platform/input/keyboard';
import { useHasRoomForButton } from '@/platform/input/keyboardRoom';

const FADE_DISTANCE = 50;

interface AboveKeyboardProps {
  /** The part of the padding below the content that the keyboard may cover. */
  padding: number;
  /** The distance to the bottom of the window. */
  below?: number;
  /** The background while it is raised, as the page is then behind it. */
  color: string;
  /** Called with the height that it has above the keyboard, from which fields must keep away. */
  onRaisedHeight: (height: number) => void;
  children: ReactNode;
}

/** For buttons below a page with text fields: they rise above the keyboard while somebody types. */
export function AboveKeyboard(props: AboveKeyboardProps) {
  const { padding, below = 0, color, onRaisedHeight, children } = props;
  const canRise = useHasRoomForButton();
  const keyboardTop = useKeyboardTop();
  // A hardware keyboard only has a low bar, which may not reach the buttons
  const rise = useDerivedValue(() =>
    canRise ? Math.min(0, keyboardTop.get() + padding + below) : 0,
  );
  const raised = useAnimatedStyle(() => ({ transform: [{ translateY: rise.get() }] }));
  const backdrop = useAnimatedStyle(() => ({ opacity: Math.min(1, -rise.get() / FADE_DISTANCE) }));
  return (
    <Animated.View
      onLayout={({ nativeEvent }) =>
        onRaisedHeight(canRise ? nativeEvent.layout.height - padding : 0)
      }
      style={raised}
    >
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: color }, backdrop]} />
      {children}
    </Animated.View>
  );
}
