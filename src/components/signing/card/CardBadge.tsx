import { StyleSheet, useWindowDimensions, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Below this height of a phone the words need its place. */
const SHORT = 640;

/** Stands above a PIN pad and what it is asked for. */
export function CardBadge({ icon }: { icon: IconName }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { height } = useWindowDimensions();
  if (height < SHORT) return null;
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
