import { StyleSheet, Text, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Numbered instructions for exchanging QR codes between two phones. */
export function ExchangeSteps({ steps }: { steps: readonly string[] }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.steps}>
      {steps.map((step, i) => (
        <Text key={step} style={styles.step}>{`${i + 1}. ${step}`}</Text>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    steps: { alignSelf: 'stretch', gap: spacing.xs },
    step: { ...typography.bodySmall, color: colors.textSecondary },
  });
