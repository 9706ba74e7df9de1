/*
 * Provides the feedback of a pressed element. The two handlers start animations of shared values,
 * from which the style is computed, so an element needs both handlers and must be an animated
 * component to take the style.
 */
import { Pressable } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { springConfigs, timingConfigs } from '@/theme/animations';

export const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

/** Animates an element while it is pressed: it gets a little smaller and more transparent. */
export function usePressMotion({
  scale,
  opacity,
  restOpacity = 1,
}: {
  scale: number;
  opacity: number;
  /**
   * Multiplied with the animated opacity: at 0.5, a pressed `opacity` of 0.8 shows as 0.4.
   */
  restOpacity?: number;
}) {
  const currentScale = useSharedValue(1);
  const currentOpacity = useSharedValue(1);
  const style = useAnimatedStyle(() => ({
    opacity: currentOpacity.get() * restOpacity,
    transform: [{ scale: currentScale.get() }],
  }));

  return {
    style,
    onPressIn() {
      currentScale.set(withSpring(scale, springConfigs.snappy));
      currentOpacity.set(withTiming(opacity, timingConfigs.instant));
    },
    onPressOut() {
      currentScale.set(withSpring(1, springConfigs.snappy));
      // Returns to 1, not to `restOpacity`, which the style already multiplies in.
      currentOpacity.set(withTiming(1, timingConfigs.fast));
    },
  };
}
