import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { Detail, TransactionSummaryItem } from '@/services/transactions/review/types';
import { writeAmount, writeCoins } from '@/services/transactions/review/writeAmount';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { AddressText } from './AddressText';
import { RiskNote } from './RiskNote';

interface TransactionSummaryProps {
  item: TransactionSummaryItem;
  /** Counted from 1. */
  position: number;
  labels: TokenLabels;
}

/** One transaction of a batch: first what its signer may regret, then what it moves, then everything else. */
export function TransactionSummary({ item, position, labels }: TransactionSummaryProps) {
  const styles = useThemedStyles(createStyles);
  const { amount, networkId, risks } = item;
  const write = (value: Detail['value']): ReactNode => {
    if (typeof value === 'string') return value;
    if ('address' in value) return <AddressText address={value.address} />;
    return writeAmount(value, labels, networkId);
  };

  return (
    <GlassCard>
      <View style={styles.content}>
        <View>
          <Text style={styles.position}>
            {`Transaction ${position}${item.isOwn ? '' : ' · not signed by this account'}`}
          </Text>
          <Text accessibilityRole="header" style={styles.title}>
            {item.title}
          </Text>
        </View>
        {risks.map((risk) => (
          <RiskNote
            key={risk.title}
            {...risk}
            amount={risk.amount && writeAmount(risk.amount, labels, networkId)}
          />
        ))}
        {amount !== undefined && amount.amount > 0n && (
          <Row label="Amount:" isStrong>
            {writeAmount(amount, labels, networkId)}
          </Row>
        )}
        {amount !== undefined && amount.token.kind !== 'native' && (
          <Row label="Asset ID:">{amount.token.id}</Row>
        )}
        {item.to && (
          <Row label="To:">
            <AddressText address={item.to} />
          </Row>
        )}
        <Row label="From:">
          <AddressText address={item.from} />
        </Row>
        {item.takenFrom && (
          <Row label="Taken from:">
            <AddressText address={item.takenFrom} />
          </Row>
        )}
        {item.details.map(({ label, value }, i) => (
          <Row key={i} label={label}>
            {write(value)}
          </Row>
        ))}
        <Row label="Fee:">{writeCoins(item.fee, networkId)}</Row>
        {item.note && <Row label="Note:">{item.note}</Row>}
        <Row label="Type:">{item.type}</Row>
      </View>
    </GlassCard>
  );
}

interface RowProps {
  label: string;
  children: ReactNode;
  isStrong?: boolean;
}

function Row({ label, children, isStrong }: RowProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.row}>
      <Text style={styles.label}>{label}</Text>
      <View style={styles.value}>
        {typeof children === 'object' ? (
          children
        ) : (
          <Text style={[styles.text, isStrong && styles.strong]}>{children}</Text>
        )}
      </View>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    position: { ...typography.caption, color: colors.textSecondary },
    title: { ...typography.heading3, color: colors.text },
    row: { flexDirection: 'row', gap: spacing.md },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    value: { flex: 1, alignItems: 'flex-end' },
    text: { ...typography.bodySmall, textAlign: 'right', color: colors.text },
    strong: { ...typography.body, fontWeight: '700' },
  });
