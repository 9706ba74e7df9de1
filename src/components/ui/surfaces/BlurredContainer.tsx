import type { ReactNode } from 'react';
import { StyleSheet, View, type StyleProp, type ViewStyle } from 'react-native';
import type { GlassVariant } from '@/theme/theme';
import { useTheme } from '@/theme/useTheme';
import { Glass } from './Glass';
import { IsOnSurface } from './IsOnSurface';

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
  const { backgroundImageUrl, colors } = useTheme().theme;
  const flat = StyleSheet.flatten(style) ?? {};
  const look = backgroundImageUrl
    ? withoutBackground(flat)
    : { backgroundColor: colors.glassBackground, ...flat };
  return (
    <View style={[styles.box, { borderRadius }, look]}>
      {backgroundImageUrl && <Glass variant={variant} borderRadius={borderRadius} />}
      <IsOnSurface value>
        <View style={[styles.content, layoutOf(flat)]}>{children}</View>
      </IsOnSurface>
    </View>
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
  content: { width: '100%' },
});
