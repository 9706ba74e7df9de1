import { StyleSheet, Text } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface BigAmountProps {
  text: string;
  color?: string;
  align?: 'left' | 'center';
}

/** Set as large as a narrow phone lets it be. No digit is ever cut off. */
export function BigAmount({ text, color, align = 'center' }: BigAmountProps) {
  const styles = useThemedStyles(createStyles);
  const look = [styles.amount, styles[sizeOf(text)], { textAlign: align }];
  return <Text style={[look, color ? { color } : undefined]}>{text}</Text>;
}

function sizeOf(text: string) {
  if (text.split(' ').some((word) => word.length > 19)) return 'endless';
  return text.length <= 13 ? 'short' : text.length <= 18 ? 'long' : 'longest';
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    amount: { maxWidth: '100%', color: colors.text },
    short: { ...typography.heading1 },
    long: { ...typography.heading2 },
    longest: { ...typography.heading3 },
    endless: { ...typography.bodySmall, fontWeight: '700' },
  });
