import { StyleSheet, Text } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Set as large as a narrow phone lets it be. No digit is ever cut off. */
export function BigAmount({ text, color }: { text: string; color?: string }) {
  const styles = useThemedStyles(createStyles);
  const size = text.length <= 13 ? 'short' : text.length <= 18 ? 'long' : 'longest';
  return <Text style={[styles.amount, styles[size], color ? { color } : undefined]}>{text}</Text>;
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    amount: { textAlign: 'center', color: colors.text },
    short: { ...typography.heading1 },
    long: { ...typography.heading2 },
    longest: { ...typography.heading3 },
  });
