import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { sanitizeNote } from '@/services/network/history/notes';
import type { NetworkId } from '@/services/network/networks';
import type { Detail } from '@/services/transactions/review/types';
import { formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { sanitizeText } from '@/utils/sanitizeText';
import { noLabels, type RequestedItem } from './readReview';

interface TransactionFieldsProps {
  item: RequestedItem;
  heading?: string;
}

/** All fields of a transaction, with full addresses, and amounts in base units. */
export function TransactionFields({ item, heading }: TransactionFieldsProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard>
      <View style={styles.content}>
        {heading && <Text style={styles.heading}>{heading}</Text>}
        <Text accessibilityRole="header" style={styles.title}>
          Full Transaction Details
        </Text>
        {listFields(item).map(([label, value, isCode], i) => (
          <View key={i}>
            <Text style={styles.label}>{label}</Text>
            <Text selectable style={[styles.value, isCode && styles.code]}>
              {String(value)}
            </Text>
          </View>
        ))}
      </View>
    </GlassCard>
  );
}

type Field = [label: string, value: string | number | bigint | undefined, isCode?: boolean];

const listFields = ({ transaction, summary }: RequestedItem): Field[] => {
  const { title, details, networkId } = summary;
  const fields: Field[] = [
    ['Sender', transaction.sender, true],
    ['Receiver', transaction.receiver, true],
    ['Amount', transaction.amount],
    ['Fee', transaction.fee],
    ['First Valid', transaction.firstValid],
    ['Last Valid', transaction.lastValid],
    ['Genesis ID', sanitizeText(transaction.genesisId) || undefined],
    ['Note', sanitizeNote(transaction.note), true],
    ['Asset ID', transaction.assetId || undefined],
    ['Application ID', transaction.appId || undefined],
    ['Rekey To', transaction.rekeyTo, true],
    ['Close To', transaction.closeRemainderTo, true],
    ['Action', details.length > 0 ? title : undefined],
    ...details
      .filter(({ label }) => !transaction.appId || label !== 'Application:') // already listed as "Application ID"
      .map(({ label, value }): Field => [
        label.replace(/:$/, ''),
        ...formatValue(value, networkId),
      ]),
  ];
  return fields.filter(([, value]) => value !== undefined);
};

function formatValue(
  value: Detail['value'],
  networkId?: NetworkId,
): [text: string, isCode?: boolean] {
  if (typeof value === 'string') return [value];
  return 'address' in value
    ? [value.address, true]
    : [formatWithSymbol(value, noLabels, networkId)];
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    heading: { ...typography.caption, color: colors.textSecondary },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    label: { ...typography.caption, color: colors.textSecondary },
    value: { ...typography.bodySmall, color: colors.text },
    code: { ...typography.mono, letterSpacing: 0, fontFamily: monospace },
  });
