import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';

import { withAlpha } from '@/theme/colorMath';
import { Icon, type IconName } from '@/components/ui/Icon';

interface PulsingIconProps {
  name: IconName;
  color: string;
  /** Of the disc. */
  size?: number;
  /** How far it grows. */
  scale: number;
  /** Of the way there, in milliseconds; the way back takes as long. */
  duration: number;
}

/** An icon on a tinted disc that breathes without end. */
export function PulsingIcon({ name, color, size = 64, scale, duration }: PulsingIconProps) {
  const growth = useSharedValue(1);
  useEffect(() => {
    growth.set(withRepeat(withTiming(scale, { duration }), -1, true));
  }, [growth, scale, duration]);
  const motion = useAnimatedStyle(() => ({ transform: [{ scale: growth.get() }] }));
  const disc = {
    width: size,
    height: size,
    borderRadius: size / 2,
    backgroundColor: withAlpha(color, 0.15),
  };
  return (
    <Animated.View style={[styles.disc, disc, motion]}>
      <Icon name={name} size={size / 2} color={color} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  disc: { alignItems: 'center', justifyContent: 'center' },
});
