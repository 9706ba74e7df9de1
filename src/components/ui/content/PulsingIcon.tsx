import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';

import { withAlpha } from '@/theme/colorMath';
import { Icon, type IconName } from '@/components/ui/Icon';
import { usePulse } from '@/components/ui/motion/usePulse';

interface PulsingIconProps {
  name: IconName;
  color: string;
  /** The diameter of the disc. */
  size?: number;
  /** The scale of the largest size. */
  scale: number;
  /** Milliseconds to grow. Shrinking takes as long. */
  duration: number;
}

/** An icon on a tinted disc that grows and shrinks continuously. */
export function PulsingIcon({ name, color, size = 64, scale, duration }: PulsingIconProps) {
  const currentScale = usePulse(1, scale, duration);
  const motion = useAnimatedStyle(() => ({ transform: [{ scale: currentScale.get() }] }));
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
