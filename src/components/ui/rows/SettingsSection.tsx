import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface SettingsSectionProps {
  title: string;
  icon: IconName;
  children: ReactNode;
}

/** A card with a heading, for related settings. */
export function SettingsSection({ title, icon, children }: SettingsSectionProps) {
  return (
    <GlassCard padding="none" noHighlight>
      <SectionHeader title={title} icon={icon} />
      {children}
    </GlassCard>
  );
}

function SectionHeader({ title, icon }: { title: string; icon: IconName }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.header}>
      <Icon name={icon} size={16} color={primary} />
      <Text accessibilityRole="header" maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
        {title}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    header: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border,
      backgroundColor: colors.glassBackground,
    },
    title: {
      ...typography.caption,
      flexShrink: 1,
      letterSpacing: 0.5,
      textTransform: 'uppercase',
      color: colors.textSecondary,
    },
  });
