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
import { SafeBlurView } from '@/components/ui/surfaces/SafeBlurView';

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
  const { theme } = useTheme();
  const { colors, backgroundImageUrl } = theme;
  const dark = theme.mode === 'dark';

  // Without a background picture, the translucent border of glass elements is hard to see
  const unfocusedBorder = backgroundImageUrl ? colors.glassBorder : colors.inputBorder;
  const borderFrom = borderColor ?? unfocusedBorder;
  const borderTo = borderColor ?? (error ? colors.error : colors.primary);
  const border = useAnimatedStyle(() => ({
    borderColor: interpolateColor(focus.get(), [0, 1], [borderFrom, borderTo]),
    borderWidth: interpolate(focus.get(), [0, 1], [1, 1.5]),
  }));
  const glow = useAnimatedStyle(() => ({ opacity: focus.get() * 0.15 }));
  const overPicture = dark ? 'rgba(0, 0, 0, 0.35)' : 'rgba(255, 255, 255, 0.4)';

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
      {backgroundImageUrl && (
        <SafeBlurView
          intensity={theme.glass.light.blur}
          tint={dark ? 'dark' : 'light'}
          style={[styles.layer, { borderRadius: sizes.borderRadius }]}
        />
      )}
      <View
        style={[
          styles.layer,
          { backgroundColor: backgroundImageUrl ? overPicture : colors.inputBackground },
        ]}
      />
      {children}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  frame: { overflow: 'hidden', justifyContent: 'center' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  glow: { transform: [{ scale: 1.08 }] },
});
