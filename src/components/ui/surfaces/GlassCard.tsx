import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import { withAlpha } from '@/theme/colorMath';
import type { GlassVariant, Theme } from '@/theme/theme';
import { useTheme } from '@/theme/useTheme';
import { Glass } from './Glass';
import { IsOnSurface } from './IsOnSurface';
import { Highlight } from './Highlight';
import { AnimatedPressable, usePressMotion } from '@/components/ui/motion/usePressMotion';

export interface GlassCardProps {
  children?: ReactNode;
  variant?: GlassVariant;
  padding?: 'none' | 'sm' | 'md' | 'lg';
  borderRadius?: number;
  borderColor?: string;
  borderGlow?: boolean;
  glowColor?: string;
  animated?: boolean;
  /** With either handler, the whole card is a button. */
  onPress?: () => void;
  onLongPress?: () => void;
  noHighlight?: boolean;
  style?: StyleProp<ViewStyle>;
  /** The name of a pressable card for screen readers. Defaults to its texts. */
  accessibilityLabel?: string;
  accessibilityHint?: string;
  testID?: string;
}

export function GlassCard({
  children,
  variant = 'medium',
  padding = 'md',
  borderRadius,
  borderColor,
  borderGlow = false,
  glowColor,
  animated = true,
  onPress,
  onLongPress,
  noHighlight = false,
  style,
  ...rest
}: GlassCardProps) {
  const { theme } = useTheme();
  const motion = usePressMotion({ scale: 0.98, opacity: 0.92 });
  const radius = borderRadius ?? theme.borderRadius.lg;
  const container = [
    styles.card,
    { borderRadius: radius },
    !theme.backgroundImageUrl && cardShadow(theme),
    borderColor !== undefined && { borderWidth: 1, borderColor },
    borderGlow && glow(theme, glowColor ?? theme.colors.primary),
    style,
  ];
  const content = (
    <>
      <Glass variant={variant} />
      {!noHighlight && (
        <Highlight
          alpha={theme.mode === 'dark' ? 0.12 : 0.5}
          height={48}
          borderRadius={radius - 1}
        />
      )}
      <IsOnSurface value>
        <View style={[styles.content, { padding: paddingOf(theme, padding) }]}>{children}</View>
      </IsOnSurface>
    </>
  );

  if (!onPress && !onLongPress) {
    return (
      <View style={container} {...rest}>
        {content}
      </View>
    );
  }
  return (
    <AnimatedPressable
      accessibilityRole="button"
      onPress={onPress}
      onLongPress={onLongPress}
      onPressIn={animated ? motion.onPressIn : undefined}
      onPressOut={animated ? motion.onPressOut : undefined}
      style={[container, motion.style]}
      {...rest}
    >
      {content}
    </AnimatedPressable>
  );
}

const paddingOf = ({ spacing }: Theme, padding: string): number =>
  padding === 'none' ? 0 : padding === 'sm' || padding === 'lg' ? spacing[padding] : spacing.md;

const cardShadow = ({ shadows: { sm } }: Theme): ViewStyle => ({
  boxShadow: `0 ${sm.shadowOffset.height}px ${sm.shadowRadius}px rgba(0, 0, 0, ${sm.shadowOpacity})`,
});

const glow = ({ mode }: Theme, color: string): ViewStyle => ({
  boxShadow: `0 0 16px ${withAlpha(color, mode === 'dark' ? 0.5 : 0.35)}`,
});

const styles = StyleSheet.create({
  card: { overflow: 'hidden' },
  content: { width: '100%' },
});
