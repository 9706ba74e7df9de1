import { StyleSheet, Text } from 'react-native';

import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import type { Theme } from '@/theme/theme';
import { typography } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

interface BigAmountProps {
  text: string;
  color?: string;
  align?: 'left' | 'center';
}

/** The space that screens and cards leave at their edges. */
const EDGES = 80;
const looks = ['heading1', 'heading2', 'heading3'] as const;

/** Set as large as the phone lets it be. No digit is ever cut off. */
export function BigAmount({ text, color, align = 'center' }: BigAmountProps) {
  const styles = useThemedStyles(createStyles);
  const room = useScaledWidth(EDGES);
  const sizes = looks.map((name) => typography[name].fontSize);
  // On one line if that leaves it large; else its number at least
  const size =
    largestFittingSize(text, sizes, room) ??
    largestFittingSize(longestWord(text), sizes.slice(1), room);
  const name = looks.find((look) => typography[look].fontSize === size) ?? 'endless';
  const look = [styles.amount, styles[name], { textAlign: align }];
  return <Text style={[look, color ? { color } : undefined]}>{text}</Text>;
}

const createStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    amount: { maxWidth: '100%', color: colors.text },
    heading1: { ...typography.heading1 },
    heading2: { ...typography.heading2 },
    heading3: { ...typography.heading3 },
    endless: { ...typography.bodySmall, fontWeight: '700' },
  });
