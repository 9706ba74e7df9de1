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

/** A container for rows and cards. It blurs the background picture, or is translucent if there is none. */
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
  const overlay = dark ? 'rgba(0, 0, 0, 0.25)' : 'rgba(255, 255, 255, 0.05)';
  return (
    <SafeBlurView
      intensity={theme.glass[variant].blur}
      tint={dark ? 'dark' : 'light'}
      style={[styles.box, { borderRadius }, withoutBackground(flat)]}
    >
      <View style={[styles.overlay, { borderRadius, backgroundColor: overlay }]} />
      {content}
    </SafeBlurView>
  );
}

/** The styles for the layout of the children, which are in an inner view. */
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

/** A background colour would hide the blur, and a shadow would be visible through it. */
function withoutBackground(style: ViewStyle): ViewStyle {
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
  overlay: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  content: { width: '100%' },
});
