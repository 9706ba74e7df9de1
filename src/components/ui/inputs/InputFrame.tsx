import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import Animated, {
  interpolate,
  interpolateColor,
  useAnimatedStyle,
  type SharedValue,
} from 'react-native-reanimated';
import { useTheme } from '@/theme/useTheme';
import type { InputSizes } from './inputSize';

interface InputFrameProps {
  children: ReactNode;
  sizes: InputSizes;
  error: boolean;
  /** Animated from 0 (not focused) to 1 (focused). */
  focus: SharedValue<number>;
  /** Replaces the colours for focus and error. */
  borderColor?: string;
  style?: StyleProp<ViewStyle>;
}

/** The background of a text field, with a border and a glow that show the focus. */
export function InputFrame({ children, sizes, error, focus, borderColor, style }: InputFrameProps) {
  const { colors } = useTheme().theme;

  // The translucent border of glass elements would be hard to see
  const borderFrom = borderColor ?? colors.inputBorder;
  const borderTo = borderColor ?? (error ? colors.error : colors.primary);
  const border = useAnimatedStyle(() => ({
    borderColor: interpolateColor(focus.get(), [0, 1], [borderFrom, borderTo]),
    borderWidth: interpolate(focus.get(), [0, 1], [1, 1.5]),
  }));
  const glow = useAnimatedStyle(() => ({ opacity: focus.get() * 0.15 }));

  return (
    <Animated.View
      style={[
        styles.frame,
        { minHeight: sizes.height, borderRadius: sizes.borderRadius },
        border,
        style,
      ]}
    >
      <Animated.View
        style={[
          styles.layer,
          styles.glow,
          { backgroundColor: error ? colors.glowError : colors.glowPrimary },
          glow,
        ]}
      />
      <View style={[styles.layer, { backgroundColor: colors.inputBackground }]} />
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', justifyContent: 'center' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  glow: { transform: [{ scale: 1.08 }] },
});
