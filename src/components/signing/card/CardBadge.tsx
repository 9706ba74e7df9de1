import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** On lower screens the texts need the space. */
const MIN_SCREEN_HEIGHT = 640;

/** The icon at the top of a dialog with a keypad. Small screens don't show it. */
export function CardBadge({ icon }: { icon: IconName }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { height } = useWindowDimensions();
  if (height < MIN_SCREEN_HEIGHT) return null;
  return (
    <View style={styles.badge}>
      <Icon name={icon} size={24} color={primary} />
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius }: Theme) =>
  StyleSheet.create({
    badge: {
      padding: spacing.sm,
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surfacePressed,
    },
  });
