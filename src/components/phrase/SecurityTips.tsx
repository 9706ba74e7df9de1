import { StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

const tips = [
  'Write down your phrase on paper and store it safely',
  'Never store it digitally or take screenshots',
  'Keep multiple copies in separate secure locations',
  'Never share your phrase with anyone',
];

/** Tips for storing a recovery phrase. */
export function SecurityTips() {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.tips}>
      <Text style={styles.title}>Security Tips:</Text>
      {tips.map((tip) => (
        <Text key={tip} style={styles.tip}>{`• ${tip}`}</Text>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    tips: {
      gap: spacing.xs,
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      backgroundColor: colors.card,
    },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    tip: { ...typography.bodySmall, color: colors.textSecondary },
  });
