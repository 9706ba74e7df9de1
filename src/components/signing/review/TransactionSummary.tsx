import { memo } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { RiskNote } from './RiskNote';
import { TransactionDetails } from './TransactionDetails';

interface TransactionSummaryProps {
  item: TransactionSummaryItem;
  /** Starts at 1. Absent if there is only one transaction by nature. */
  position?: number;
  labels: TokenLabels;
}

/** Explains a transfer to the account itself: it guarantees that the account owns at least this amount. */
export const KEEPS_MINIMUM_TEXT =
  'This stays in the account. If less is there by then, none of these transactions goes through.';

/** One transaction of a request: first its risks, then everything else. */
export const TransactionSummary = memo(function TransactionSummary({
  item,
  position,
  labels,
}: TransactionSummaryProps) {
  const styles = useThemedStyles(createStyles);
  const { amount, networkId, risks, type, to } = item;
  const title =
    item.isBalanceGuard && amount
      ? `Keeps at least ${formatWithSymbol(amount, labels, networkId)}`
      : item.title;
  return (
    <GlassCard>
      <View style={styles.content}>
        <View>
          {position !== undefined && (
            <Text style={styles.position}>{`Transaction ${position}${signerSuffix(item)}`}</Text>
          )}
          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.title}
          >
            {title}
          </Text>
          {item.isBalanceGuard && <Text style={styles.position}>{KEEPS_MINIMUM_TEXT}</Text>}
        </View>
        {risks.map((risk) => (
          <RiskNote
            key={risk.title}
            {...risk}
            amount={risk.amount && formatWithSymbol(risk.amount, labels, networkId)}
          />
        ))}
        <TransactionDetails item={item} labels={labels} />
        {type.startsWith('appl') && !to && <DetailRow label="To:" value="App Call" />}
        <DetailRow label="Type:" value={type} />
      </View>
    </GlassCard>
  );
});

function signerSuffix({ isOwn, isSignedSeparately }: TransactionSummaryItem): string {
  if (isSignedSeparately) return ' · yours, but not signed now';
  return isOwn ? '' : ' · not signed by this account';
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    position: { ...typography.caption, color: colors.textSecondary },
    title: { ...typography.heading3, color: colors.text },
  });
