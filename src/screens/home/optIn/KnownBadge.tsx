import { StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Marks the real one of several assets with the same name. Never in a line with a name, which could contain the same. */
export function KnownBadge() {
  const styles = useThemedStyles(createStyles);
  const { success } = useThemeColors();
  return (
    <View style={styles.badge}>
      <Icon name="checkmark-circle" size={14} color={success} />
      <Text style={styles.text}>Known</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    badge: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      paddingHorizontal: spacing.sm,
      paddingVertical: 2,
      borderRadius: borderRadius.pill,
      backgroundColor: withAlpha(colors.success, 0.12),
    },
    text: { ...typography.caption, fontWeight: '600', color: colors.text },
  });
