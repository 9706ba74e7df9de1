import { StyleSheet, Text } from 'react-native';

import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { largestFittingSize, longestWord } from '@/theme/fittingSize';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE, typography } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

interface BigAmountProps {
  text: string;
  color?: string;
  align?: 'left' | 'center';
  /** For the only amount of a page, which may be as large as a balance. */
  isLargest?: boolean;
  /** Amounts to compare with this one. They get the same size if none of them has to wrap. */
  others?: readonly string[];
}

/** The horizontal padding of screens and cards, left and right together. */
export const HORIZONTAL_PADDING = 80;
const looks = ['display', 'heading1', 'heading2', 'heading3'] as const;

/** An amount in the largest font size that fits. No digit is ever cut off. */
export function BigAmount({
  text,
  color,
  align = 'center',
  isLargest = false,
  others = [],
}: BigAmountProps) {
  const styles = useThemedStyles(createStyles);
  const availableWidth = useScaledWidth(HORIZONTAL_PADDING, MAX_LABEL_SCALE);
  const sizes = looks.slice(isLargest ? 0 : 1).map((name) => typography[name].fontSize);
  // On one line if a large size fits. Otherwise it wraps, and only its longest word must fit on a line. It is never
  // larger then than a shorter amount above it
  const size =
    largestFittingSize([text, ...others], sizes, availableWidth) ??
    largestFittingSize(longestWord(text), sizes.slice(-1), availableWidth);
  const name = looks.find((look) => typography[look].fontSize === size) ?? 'smallest';
  const look = [styles.amount, styles[name], { textAlign: align }];
  return (
    <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={[look, color ? { color } : undefined]}>
      {text}
    </Text>
  );
}

const createStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    amount: { maxWidth: '100%', color: colors.text },
    display: { ...typography.display },
    heading1: { ...typography.heading1 },
    heading2: { ...typography.heading2 },
    heading3: { ...typography.heading3 },
    smallest: { ...typography.bodySmall, fontWeight: '700' },
  });
