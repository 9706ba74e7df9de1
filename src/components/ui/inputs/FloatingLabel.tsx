import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { springConfigs } from '@/theme/animations';
import type { InputSizes } from './inputSize';

interface FloatingLabelProps {
  label: string;
  raised: boolean;
  sizes: InputSizes;
  left: number;
  /** At 60% opacity while the label is inside the field. */
  color: string;
}

/** The label inside an empty field. It moves to the upper border when the field is focused or has text. */
export function FloatingLabel({ label, raised, sizes, left, color }: FloatingLabelProps) {
  const progress = useSharedValue(raised ? 1 : 0);
  useEffect(() => {
    progress.set(withSpring(raised ? 1 : 0, springConfigs.smooth));
  }, [raised, progress]);

  const rise = sizes.height / 2 + sizes.labelSize / 2;
  const motion = useAnimatedStyle(() => ({
    opacity: interpolate(progress.get(), [0, 0.5, 1], [0.6, 0.8, 1]),
    transform: [
      { translateY: -progress.get() * rise },
      { scale: interpolate(progress.get(), [0, 1], [1, 0.85]) },
    ],
  }));

  return (
    <Animated.Text
      aria-hidden // the field itself carries the label
      numberOfLines={1}
      style={[
        styles.label,
        { left, right: sizes.padding, color, fontSize: sizes.fontSize, lineHeight: sizes.height },
        motion,
      ]}
    >
      {label}
    </Animated.Text>
  );
}

const styles = StyleSheet.create({
  label: {
    position: 'absolute',
    top: 0,
    fontWeight: '500',
    pointerEvents: 'none',
    transformOrigin: 'left center',
  },
});
