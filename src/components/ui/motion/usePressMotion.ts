import { Pressable } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { springConfigs, timingConfigs } from '@/theme/animations';

export const AnimatedPressable = Animated.createAnimatedComponent(Pressable);

/** What a pressable element does under the finger: it shrinks and dims a little. */
export function usePressMotion({
  scale,
  opacity,
  restOpacity = 1,
}: {
  scale: number;
  opacity: number;
  restOpacity?: number;
}) {
  const size = useSharedValue(1);
  const light = useSharedValue(1);
  const style = useAnimatedStyle(() => ({
    opacity: light.get() * restOpacity,
    transform: [{ scale: size.get() }],
  }));

  return {
    style,
    onPressIn() {
      size.set(withSpring(scale, springConfigs.snappy));
      light.set(withTiming(opacity, timingConfigs.instant));
    },
    onPressOut() {
      size.set(withSpring(1, springConfigs.snappy));
      light.set(withTiming(1, timingConfigs.fast));
    },
  };
}
