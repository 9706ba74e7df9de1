import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { springConfigs } from '@/theme/animations';
import type { InputSizes } from './inputLook';

interface FloatingLabelProps {
  label: string;
  raised: boolean;
  sizes: InputSizes;
  left: number;
  /** Shown at 60 percent while the label lies in the field. */
  color: string;
}

/** The label of an empty field; it rises onto the field's upper edge to make room for the text. */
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
