import { sanitizeNote } from '@/services/network/history/notes';
import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { DetailRow } from '@/components/ui/rows/DetailRow';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { Detail, TransactionSummaryItem } from '@/services/transactions/review/types';
import {
  formatWithSymbol,
  formatCoinsWithSymbol,
} from '@/services/transactions/review/formatWithSymbol';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { AddressText } from './AddressText';
import { RiskNote } from './RiskNote';

interface TransactionSummaryProps {
  item: TransactionSummaryItem;
  /** Starts at 1. */
  position: number;
  labels: TokenLabels;
}

/** Explains a transfer to the account itself: it guarantees that the account owns at least this amount. */
export const KEEPS_MINIMUM_TEXT =
  'This stays in the account. If less is there by then, none of these transactions goes through.';

/** One transaction of a request: first its risks, then the amount, then all other details. */
export function TransactionSummary({ item, position, labels }: TransactionSummaryProps) {
  const styles = useThemedStyles(createStyles);
  const { amount, networkId, risks } = item;
  const formatValue = (value: Detail['value']): ReactNode => {
    if (typeof value === 'string') return value;
    if ('address' in value) return <AddressText address={value.address} />;
    return formatWithSymbol(value, labels, networkId);
  };

  return (
    <GlassCard>
      <View style={styles.content}>
        <View>
          <Text style={styles.position}>{`Transaction ${position}${signerSuffix(item)}`}</Text>
          <Text accessibilityRole="header" style={styles.title}>
            {item.isBalanceGuard ? `Keeps at least ${formatValue(amount!)}` : item.title}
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
        {amount !== undefined && amount.amount > 0n && !item.isBalanceGuard && (
          <DetailRow
            label="Amount:"
            variant="strong"
            value={formatWithSymbol(amount, labels, networkId)}
          />
        )}
        {amount !== undefined && amount.token.kind !== 'native' && (
          <DetailRow label="Asset ID:" value={amount.token.id} />
        )}
        {item.to && <DetailRow label="To:" value={<AddressText address={item.to} />} />}
        <DetailRow label="From:" value={<AddressText address={item.from} />} />
        {item.takenFrom && (
          <DetailRow label="Taken from:" value={<AddressText address={item.takenFrom} />} />
        )}
        {item.details.map(({ label, value }, i) => (
          <DetailRow key={i} label={label} value={formatValue(value)} />
        ))}
        <DetailRow label="Fee:" value={formatCoinsWithSymbol(item.fee, networkId)} />
        {item.note && <DetailRow label="Note:" value={sanitizeNote(item.note)} />}
        <DetailRow label="Type:" value={item.type} />
      </View>
    </GlassCard>
  );
}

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
