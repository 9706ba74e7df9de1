import { createContext, type ReactNode, use } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Whether there is a card, a sheet or a similar surface between the background of the screen and this component. */
export const IsOnSurface = createContext(false);

/**
 * The style of a surface for a text that is not on a card, so that it is readable on every background picture.
 * Undefined where no surface is needed. It has soft edges, and nothing moves because of it.
 */
export function useTextBacking(): ViewStyle | undefined {
  const { backing } = useThemedStyles(createStyles);
  return use(IsOnSurface) ? undefined : backing;
}

/** The same surface for several texts and controls. */
export function TextBacking({
  style,
  children,
}: {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}) {
  return (
    <View style={[useTextBacking(), style]}>
      <IsOnSurface value>{children}</IsOnSurface>
    </View>
  );
}

const createStyles = ({ colors, borderRadius, backgroundImageUrl }: Theme) => ({
  backing: backgroundImageUrl
    ? {
        borderRadius: borderRadius.sm,
        backgroundColor: colors.glassBackground,
        boxShadow: `0 0 6px 6px ${colors.glassBackground}`,
      }
    : undefined,
});
