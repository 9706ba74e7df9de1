import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface SectionProps {
  title: string;
  subtitle?: string;
  children: ReactNode;
}

export function Section({ title, subtitle, children }: SectionProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.section}>
      <View>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {subtitle !== undefined && <Text style={styles.subtitle}>{subtitle}</Text>}
      </View>
      {children}
    </View>
  );
}

interface StatusLineProps {
  /** If absent, a spinner is shown. */
  icon?: IconName;
  color?: string;
  children: string;
}

/** Only the icon is coloured, because small green or amber text is hard to read on a light background. */
export function StatusLine({ icon, color, children }: StatusLineProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.line}>
      {icon ? (
        <Icon name={icon} size={18} color={color ?? primary} />
      ) : (
        <ActivityIndicator size={18} color={primary} />
      )}
      <LiveText style={styles.status}>{children}</LiveText>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    section: { gap: spacing.sm },
    title: { ...typography.body, fontWeight: '700', color: colors.text },
    subtitle: { ...typography.bodySmall, color: colors.textSecondary },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    status: { ...typography.bodySmall, flex: 1, color: colors.text },
  });
