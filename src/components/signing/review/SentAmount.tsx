import { StyleSheet, Text, View } from 'react-native';

import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { BigAmount, HORIZONTAL_PADDING } from '@/components/ui/content/BigAmount';
import { largestFittingSize } from '@/theme/fittingSize';
import type { Theme } from '@/theme/theme';
import { typography } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { userDecimalSeparator } from '@/utils/numbers/formatting';

interface SentAmountProps {
  /** As text in the user's number format. */
  amount: string;
  symbol: string;
}

/**
 * The amount of a payment. If it doesn't fit on one line, the asset's name and then the decimals go to a smaller one, so
 * that it can always be read at a glance how much is sent.
 */
export function SentAmount({ amount, symbol }: SentAmountProps) {
  const styles = useThemedStyles(createStyles);
  const width = useScaledWidth(HORIZONTAL_PADDING);
  const point = amount.indexOf(userDecimalSeparator());
  const [whole, decimals] =
    point < 0 ? [amount, ''] : [amount.slice(0, point), amount.slice(point)];
  const ways = [
    [`${amount} ${symbol}`, ''],
    [amount, symbol],
    [whole, `${decimals} ${symbol}`],
  ] as const;
  const [large, small] =
    ways.find(([text]) => largestFittingSize(text, [typography.heading2.fontSize], width)) ??
    ways[2];
  if (!small) return <BigAmount isLargest text={large} />;
  return (
    <View accessible accessibilityLabel={`${amount} ${symbol}`} style={styles.lines}>
      <BigAmount isLargest text={large} />
      <Text style={styles.small}>{small}</Text>
    </View>
  );
}

const createStyles = ({ colors, typography: { body } }: Theme) =>
  StyleSheet.create({
    lines: { alignItems: 'center', maxWidth: '100%' },
    small: { ...body, fontWeight: '600', textAlign: 'center', color: colors.text },
  });
