import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import type { GlassVariant } from '@/theme/theme';
import { useTheme } from '@/theme/useTheme';
import { SafeBlurView } from './SafeBlurView';

export interface BlurredContainerProps {
  children?: ReactNode;
  variant?: GlassVariant;
  borderRadius?: number;
  style?: StyleProp<ViewStyle>;
}

/** A box for rows and cards: it blurs the picture behind it or, without one, is flat and translucent. */
export function BlurredContainer({
  children,
  variant = 'medium',
  borderRadius = 0,
  style,
}: BlurredContainerProps) {
  const { theme, nftBackgroundEnabled } = useTheme();
  const dark = theme.mode === 'dark';
  const flat = StyleSheet.flatten(style) ?? {};
  const content = <View style={[styles.content, layoutOf(flat)]}>{children}</View>;

  if (!theme.backgroundImageUrl || !nftBackgroundEnabled) {
    const backgroundColor = theme.colors.glassBackground;
    return <View style={[styles.box, { borderRadius, backgroundColor }, style]}>{content}</View>;
  }
  const veil = dark ? 'rgba(0, 0, 0, 0.25)' : 'rgba(255, 255, 255, 0.05)';
  return (
    <SafeBlurView
      intensity={theme.glass[variant].blur}
      tint={dark ? 'dark' : 'light'}
      style={[styles.box, { borderRadius }, withoutFill(flat)]}
    >
      <View style={[styles.veil, { borderRadius, backgroundColor: veil }]} />
      {content}
    </SafeBlurView>
  );
}

/** How the caller wants the children laid out: they lie in a box of their own. */
const layoutOf = ({
  flexDirection,
  justifyContent,
  alignItems,
  alignSelf,
  flexWrap,
  gap,
}: ViewStyle): ViewStyle => ({
  flexDirection,
  justifyContent,
  alignItems,
  alignSelf,
  flexWrap,
  gap,
});

/** A fill would hide the blur, and a shadow would show through it. */
function withoutFill(style: ViewStyle): ViewStyle {
  const {
    backgroundColor,
    shadowColor,
    shadowOffset,
    shadowOpacity,
    shadowRadius,
    elevation,
    boxShadow,
    ...rest
  } = style;
  return rest;
}

const styles = StyleSheet.create({
  box: { overflow: 'hidden' },
  veil: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  content: { width: '100%' },
});
