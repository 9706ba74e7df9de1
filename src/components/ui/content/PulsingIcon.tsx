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
  /** How far it grows. */
  scale: number;
  /** Of the way there, in milliseconds; the way back takes as long. */
  duration: number;
}

/** An icon on a tinted disc that breathes without end. */
export function PulsingIcon({ name, color, scale, duration }: PulsingIconProps) {
  const size = useSharedValue(1);
  useEffect(() => {
    size.set(withRepeat(withTiming(scale, { duration }), -1, true));
  }, [size, scale, duration]);
  const motion = useAnimatedStyle(() => ({ transform: [{ scale: size.get() }] }));
  return (
    <Animated.View style={[styles.disc, { backgroundColor: withAlpha(color, 0.15) }, motion]}>
      <Icon name={name} size={32} color={color} />
    </Animated.View>
  );
}

const DISC = 64;

const styles = StyleSheet.create({
  disc: {
    width: DISC,
    height: DISC,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: DISC / 2,
  },
});
