import { StyleSheet, Text, View } from 'react-native';

import { formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { Detail, TransactionSummaryItem } from '@/services/transactions/review/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AddressText } from './AddressText';

interface TransactionDetailsProps {
  item: Pick<TransactionSummaryItem, 'details' | 'networkId'>;
  labels: TokenLabels;
}

const shortNames: Record<string, string> = { Sender: 'From', Receiver: 'To' };

/** Everything that a transaction contains, except what nobody can judge. */
export function TransactionDetails({ item, labels }: TransactionDetailsProps) {
  const styles = useThemedStyles(createStyles);
  return item.details
    .filter(
      ({ label, value, isTechnical }) => !isTechnical && !(label === 'Amount' && isZero(value)),
    )
    .map(({ label, value }, i) => (
      <View key={i} style={styles.row}>
        <Text style={styles.label}>{`${shortNames[label] ?? label}:`}</Text>
        {typeof value === 'object' && 'address' in value ? (
          <AddressText address={value.address} />
        ) : (
          <Text style={styles.value}>
            {typeof value === 'string' ? value : formatWithSymbol(value, labels, item.networkId)}
          </Text>
        )}
      </View>
    ));
}

const isZero = (value: Detail['value']) =>
  typeof value === 'object' && 'amount' in value && value.amount === 0n;

/**
 * The same with nothing left out, for a phone that can't look anything up: full addresses, and amounts in base units.
 */
export function ExactTransactionDetails({ item }: Pick<TransactionDetailsProps, 'item'>) {
  const styles = useThemedStyles(createStyles);
  return item.details.map(({ label, value }, i) => {
    const isAddress = typeof value === 'object' && 'address' in value;
    const text = typeof value === 'string' ? value : isAddress ? value.address : value.amount;
    return (
      <View key={i}>
        <Text style={styles.label}>{label}</Text>
        <Text selectable style={[styles.value, isAddress && styles.code]}>
          {String(text)}
        </Text>
      </View>
    );
  });
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    // A value that is too long for its label's line gets its own
    row: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      columnGap: spacing.md,
    },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    value: { ...typography.bodySmall, maxWidth: '100%', color: colors.text },
    code: { ...typography.mono, letterSpacing: 0, fontFamily: monospace },
  });
