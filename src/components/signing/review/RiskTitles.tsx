import { ScrollView, StyleSheet, useWindowDimensions } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';

interface RiskTitlesProps {
  items: readonly TransactionSummaryItem[];
  /** Stands before the risks. */
  warning?: string;
  /** Why the account can't sign. Shown instead. */
  cannotSignReason?: string;
}

/** The titles of all risks, to be read right above the button that signs. Each is explained with its transaction. */
export function RiskTitles({ items, warning, cannotSignReason }: RiskTitlesProps) {
  const styles = useThemedStyles(createStyles);
  const { height } = useWindowDimensions();
  const risks = items.flatMap((item) => item.risks);
  // The heaviest first, because only a few titles may be visible
  const sorted = (['account', 'assets', undefined] as const).flatMap((threatened) =>
    risks.filter(({ threatens }) => threatens === threatened),
  );
  const titles = new Set([...(warning ? [warning] : []), ...sorted.map(({ title }) => title)]);
  const text = cannotSignReason ?? [...titles].join(' · ');
  return (
    !!text && (
      // A request with many risks must not push the buttons off the screen
      <ScrollView style={[styles.notice, { maxHeight: height / 5 }]}>
        <LiveText
          accessibilityRole="alert"
          maxFontSizeMultiplier={MAX_LABEL_SCALE}
          style={styles.text}
        >
          {text}
        </LiveText>
      </ScrollView>
    )
  );
}

export const hasRisks = (items: readonly TransactionSummaryItem[]): boolean =>
  items.some(({ risks }) => risks.length > 0);

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    notice: { flexGrow: 0 },
    text: {
      ...typography.bodySmall,
      fontWeight: '600',
      textAlign: 'center',
      color: colors.error,
    },
  });
