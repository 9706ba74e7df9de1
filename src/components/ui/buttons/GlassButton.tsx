import { LinearGradient } from 'expo-linear-gradient';
import {
  ActivityIndicator,
  StyleSheet,
  Text,
  View,
  type StyleProp,
  type TextStyle,
  type ViewStyle,
} from 'react-native';
import { withAlpha } from '@/theme/colorMath';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';
import { ButtonGlow } from './ButtonGlow';
import {
  buttonColors,
  buttonSize,
  type ButtonSize,
  type ButtonVariant,
  ICON_GAP,
  LETTER_SPACING,
} from './buttonStyles';
import { useLabelLines } from './useLabelLines';
import { Icon, type IconName } from '@/components/ui/Icon';
import { Glass } from '@/components/ui/surfaces/Glass';
import { Highlight } from '@/components/ui/surfaces/Highlight';
import { AnimatedPressable, usePressMotion } from '@/components/ui/motion/usePressMotion';

export interface GlassButtonProps {
  label?: string;
  variant?: ButtonVariant;
  size?: ButtonSize;
  icon?: IconName;
  iconPosition?: 'left' | 'right';
  /** Shows a spinner, also beside a label that says what is being done, such as "Sending...". */
  loading?: boolean;
  disabled?: boolean;
  glow?: boolean;
  fullWidth?: boolean;
  pill?: boolean;
  /** Tints the secondary variant. Other variants ignore it. */
  tint?: string;
  onPress: () => void;
  onLongPress?: () => void;
  style?: StyleProp<ViewStyle>;
  labelStyle?: StyleProp<TextStyle>;
  /** The name for screen readers, if there is no label. */
  accessibilityLabel?: string;
  accessibilityHint?: string;
  testID?: string;
}

export function GlassButton({
  label,
  variant = 'primary',
  size = 'md',
  icon,
  iconPosition = 'left',
  loading = false,
  disabled = false,
  glow = false,
  fullWidth = false,
  pill = false,
  tint,
  onPress,
  onLongPress,
  style,
  labelStyle,
  accessibilityLabel = label,
  ...rest
}: GlassButtonProps) {
  const { theme } = useTheme();
  const motion = usePressMotion({ scale: 0.97, opacity: 0.85, restOpacity: disabled ? 0.5 : 1 });
  const dark = theme.mode === 'dark';
  const colors = buttonColors(theme, variant);
  const { iconSize, ...sizes } = buttonSize(theme, size);
  const borderRadius = pill ? theme.borderRadius.pill : sizes.borderRadius;
  // At full width only a long label gets close to the edges, and it needs the space
  const padding = fullWidth ? theme.spacing.xs : sizes.padding;
  // Phones would break a long word in the middle, so its font gets smaller instead
  const isOneWord = !label?.includes(' ');
  const tintColor = variant === 'secondary' ? tint : undefined;
  const spinner = <ActivityIndicator size="small" color={colors.label} />;
  // Any other label is hidden behind the spinner, so that the button keeps its size
  const saysProgress = loading && !!label?.endsWith('...');
  const isCovered = loading && !saysProgress;
  // An icon would stand far from a label of several lines, at the button's edge
  const hasIcon = useLabelLines()({ label, icon, size, labelStyle, padding }) === 1;
  const iconOrSpinner = saysProgress
    ? spinner
    : icon && hasIcon && <Icon name={icon} size={iconSize} color={colors.label} />;

  return (
    <AnimatedPressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ disabled: disabled || loading, busy: loading }}
      disabled={disabled || loading}
      hitSlop={Math.max(0, (44 - sizes.height) / 2)}
      onPress={onPress}
      onLongPress={onLongPress}
      onPressIn={motion.onPressIn}
      onPressOut={motion.onPressOut}
      style={[
        styles.button,
        { minHeight: sizes.height, borderRadius, ...colors.border },
        fullWidth && styles.fullWidth,
        style,
        motion.style,
      ]}
      {...rest}
    >
      {glow && !disabled && !loading && (
        <ButtonGlow color={tintColor ?? colors.glow} borderRadius={borderRadius} />
      )}
      {theme.backgroundImageUrl && (variant === 'secondary' || variant === 'ghost') && (
        <Glass variant="light" />
      )}
      <LinearGradient
        colors={colors.fill}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={styles.layer}
      />
      {tintColor && (
        <View
          style={[styles.layer, { backgroundColor: withAlpha(tintColor, dark ? 0.25 : 0.15) }]}
        />
      )}
      <Highlight alpha={dark ? 0.15 : 0.4} height="50%" borderRadius={borderRadius} />
      <View style={[styles.row, { paddingHorizontal: padding }, isCovered && styles.covered]}>
        {iconPosition === 'left' && iconOrSpinner}
        {label !== undefined && (
          <Text
            numberOfLines={isOneWord ? 1 : undefined}
            adjustsFontSizeToFit={isOneWord}
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={[styles.label, { fontSize: sizes.fontSize, color: colors.label }, labelStyle]}
          >
            {label}
          </Text>
        )}
        {iconPosition === 'right' && iconOrSpinner}
      </View>
      {isCovered && <View style={[styles.layer, styles.centred]}>{spinner}</View>}
    </AnimatedPressable>
  );
}

const styles = StyleSheet.create({
  button: { overflow: 'hidden', justifyContent: 'center' },
  fullWidth: { width: '100%' },
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  centred: { alignItems: 'center', justifyContent: 'center' },
  covered: { opacity: 0 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: ICON_GAP,
    paddingVertical: 4, // for a label of several lines
  },
  label: { flexShrink: 1, fontWeight: '600', letterSpacing: LETTER_SPACING, textAlign: 'center' },
});
