import { useEffect } from 'react';
import {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { springConfigs } from '@/theme/animations';

interface Entrance {
  /** The vertical distance from its final position at the start. Negative values are above it. */
  from: number;
  /** The duration of the fade, in milliseconds. */
  duration: number;
  delay?: number;
}

/** Fades in and moves to its position, once, when the screen opens. */
export function useEntrance({ from, duration, delay = 0 }: Entrance) {
  const opacity = useSharedValue(0);
  const offset = useSharedValue(from);

  useEffect(() => {
    const easing = Easing.out(Easing.ease);
    opacity.set(withDelay(delay, withTiming(1, { duration, easing })));
    offset.set(withDelay(delay, withSpring(0, springConfigs.smooth)));
  }, [opacity, offset, duration, delay]);

  return useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateY: offset.get() }],
  }));
}
