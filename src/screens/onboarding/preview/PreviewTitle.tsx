import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface PreviewTitleProps {
  icon: IconName;
  children: string;
  /** Shown to the right of the title. */
  badge?: ReactNode;
}

export function PreviewTitle({ icon, children, badge }: PreviewTitleProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.row}>
      <Icon name={icon} size={20} color={primary} />
      <Text accessibilityRole="header" style={styles.title}>
        {children}
      </Text>
      {badge}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    title: { ...typography.heading3, flex: 1, color: colors.text },
  });
