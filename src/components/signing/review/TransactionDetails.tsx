import { StyleSheet, Text, View } from 'react-native';

import { Quotation } from '@/components/ui/content/Quotation';
import { formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type {
  Detail,
  TokenAmount,
  TransactionSummaryItem,
} from '@/services/transactions/review/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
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
        <DetailValue
          value={value}
          format={(amount) => formatWithSymbol(amount, labels, item.networkId)}
        />
      </View>
    ));
}

function DetailValue({
  value,
  format,
}: Pick<Detail, 'value'> & { format: (amount: TokenAmount) => string }) {
  const styles = useThemedStyles(createStyles);
  if (typeof value === 'string') return <Text style={styles.value}>{value}</Text>;
  if ('address' in value) return <AddressText address={value.address} />;
  if ('quoted' in value) return <Quotation>{value.quoted}</Quotation>;
  return (
    <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.value}>
      {format(value)}
    </Text>
  );
}

const isZero = (value: Detail['value']) =>
  typeof value === 'object' && 'amount' in value && value.amount === 0n;

/**
 * The same with nothing left out, for a phone that can't look anything up: full addresses, and amounts in base units.
 */
export function ExactTransactionDetails({ item }: Pick<TransactionDetailsProps, 'item'>) {
  const styles = useThemedStyles(createStyles);
  return item.details.map(({ label, value }, i) => {
    const isObject = typeof value === 'object';
    const isAddress = isObject && 'address' in value;
    return (
      <View key={i}>
        <Text style={styles.label}>{label}</Text>
        {isObject && 'quoted' in value ? (
          <Quotation selectable>{value.quoted}</Quotation>
        ) : (
          <Text selectable style={[styles.value, isAddress && styles.code]}>
            {String(!isObject ? value : isAddress ? value.address : value.amount)}
          </Text>
        )}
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
