import { StyleSheet, Text, View } from 'react-native';

import { withAlpha } from '@/theme/colorMath';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';

interface RiskNoteProps {
  title: string;
  explanation: string;
  amount?: string;
  address?: string;
}

/**
 * A warning about a risk of signing. The address is shown in full, because similar-looking addresses may differ only
 * in the middle.
 */
export function RiskNote({ title, explanation, amount, address }: RiskNoteProps) {
  const styles = useThemedStyles(createStyles);
  const { error } = useThemeColors();
  return (
    <View style={styles.note}>
      <View style={styles.heading}>
        <Icon name="warning" size={20} color={error} />
        <Text style={styles.title}>{title}</Text>
      </View>
      {amount && <Text style={styles.amount}>{amount}</Text>}
      <Text style={styles.text}>{explanation}</Text>
      {address && (
        <Text selectable style={styles.address}>
          {address}
        </Text>
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    note: {
      gap: spacing.xs,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      borderWidth: 1,
      borderColor: colors.error,
      backgroundColor: withAlpha(colors.error, 0.08),
    },
    heading: { flexDirection: 'row', gap: spacing.sm },
    title: { ...typography.body, flex: 1, fontWeight: '700', color: colors.error },
    amount: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.text },
    address: { ...typography.mono, letterSpacing: 0, fontFamily: monospace, color: colors.text },
  });
