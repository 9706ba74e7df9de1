import type { ComponentProps } from 'react';
import Animated, { useReducedMotion } from 'react-native-reanimated';

/**
 * A view that appears with the animation `entering`. Use it instead of `Animated.View`, which can stay invisible on an
 * Android phone without animations: Reanimated 4.7 hides the view until its first frame is drawn, and can lose that frame
 * if it is also the last one.
 */
export function EnteringView({ entering, ...view }: ComponentProps<typeof Animated.View>) {
  return <Animated.View entering={useReducedMotion() ? undefined : entering} {...view} />;
}
