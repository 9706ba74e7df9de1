import { StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface NothingChosenProps {
  icon: IconName;
  title: string;
  children: string;
}

/** A placeholder for the details of an account while none is selected. */
export function NothingChosen({ icon, title, children }: NothingChosenProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <View style={styles.whole}>
      <Icon name={icon} size={32} color={textMuted} />
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.text}>{children}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    whole: {
      alignItems: 'center',
      gap: spacing.xs,
      padding: spacing.lg,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderStyle: 'dashed',
      borderColor: colors.border,
    },
    title: { ...typography.body, fontWeight: '600', textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
