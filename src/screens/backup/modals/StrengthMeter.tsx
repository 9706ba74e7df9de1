/*
 * Shows a password score as a row of four bars with a text label beside them. One colour, chosen
 * by the score, fills the bars, and a variant of it made for the card's surface colours the label.
 */
import { StyleSheet, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import {
  getPasswordStrengthColor,
  getPasswordStrengthLabel,
} from '@/services/backup/format/passwordStrength';
import { readableText } from '@/theme/contrast';
import type { Theme } from '@/theme/theme';
import { useTheme, useThemedStyles } from '@/theme/useTheme';

/**
 * A bar is filled when its index is below the score: 0 fills none, 2 fills the first two, and 4 or
 * more fills all four.
 */
export function StrengthMeter({ score }: { score: number }) {
  const styles = useThemedStyles(createStyles);
  const { theme, isDark } = useTheme();
  const color = getPasswordStrengthColor(score);
  return (
    <View style={styles.meter}>
      {[0, 1, 2, 3].map((segment) => (
        <View
          key={segment}
          style={[styles.segment, segment < score && { backgroundColor: color }]}
        />
      ))}
      <LiveText
        style={[
          styles.label,
          { color: readableText(color, [theme.colors.surfaceElevated], isDark) },
        ]}
      >
        {getPasswordStrengthLabel(score)}
      </LiveText>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    meter: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    segment: { flex: 1, height: 4, borderRadius: 2, backgroundColor: colors.unfilled },
    label: { ...typography.bodySmall, minWidth: 80, fontWeight: '600', textAlign: 'right' },
  });
