import { StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface FactProps {
  label: string;
  value: string;
  look?: 'plain' | 'muted' | 'primary';
}

/** One line of an account's details. */
export function Fact({ label, value, look = 'plain' }: FactProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.fact}>
      <Text style={styles.label}>{label}</Text>
      <Text style={[styles.value, styles[look]]}>{value}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    fact: { flexDirection: 'row', justifyContent: 'space-between', gap: spacing.md },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    value: { ...typography.bodySmall, flexShrink: 1, textAlign: 'right' },
    plain: { color: colors.text },
    muted: { color: colors.textMuted },
    primary: { fontWeight: '700', color: colors.primary },
  });
