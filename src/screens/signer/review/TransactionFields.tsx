/*
 * Shows a decoded transaction as a card of labelled, selectable values. `fieldsOf` lays the rows
 * out in a fixed order and drops those without a value; the component prints what is left through
 * `String`, neither scaled nor shortened.
 */
import { StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { DecodedRequestTransaction } from '@/services/signer/decodeTransaction';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface TransactionFieldsProps {
  transaction: DecodedRequestTransaction;
  /**
   * Without it the card starts at its fixed title.
   */
  heading?: string;
}

/** A transaction's own values in full: addresses whole, amounts in base units. */
export function TransactionFields({ transaction, heading }: TransactionFieldsProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <GlassCard>
      <View style={styles.content}>
        {heading && <Text style={styles.heading}>{heading}</Text>}
        <Text accessibilityRole="header" style={styles.title}>
          Full Transaction Details
        </Text>
        {fieldsOf(transaction).map(([label, value, isCode]) => (
          <View key={label}>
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

/**
 * The label is also the React key of its row, so two fields of a transaction can't share one.
 * `isCode` picks the monospace style, used for addresses and the note.
 */
type Field = [label: string, value: string | number | bigint | undefined, isCode?: boolean];

const fieldsOf = (transaction: DecodedRequestTransaction): Field[] => {
  // `||` turns a falsy genesis ID and an asset or application ID of 0 into `undefined`, so they
  // get no row. Amount and fee are passed on as they are, because a zero there is worth showing.
  const fields: Field[] = [
    ['Sender', transaction.sender, true],
    ['Receiver', transaction.receiver, true],
    ['Amount', transaction.amount],
    ['Fee', transaction.fee],
    ['First Valid', transaction.firstValid],
    ['Last Valid', transaction.lastValid],
    ['Genesis ID', transaction.genesisId || undefined],
    ['Note', transaction.note, true],
    ['Asset ID', transaction.assetId || undefined],
    ['Application ID', transaction.appId || undefined],
    ['Rekey To', transaction.rekeyTo, true],
    ['Close To', transaction.closeRemainderTo, true],
  ];
  // Tests for `undefined` and not for falsiness, which keeps zeros: a payment of 0 with a fee of
  // 1000 shows both `0` and `1000`, while a transaction without `rekeyTo` has no such row.
  return fields.filter(([, value]) => value !== undefined);
};

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    heading: { ...typography.caption, color: colors.textSecondary },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    label: { ...typography.caption, color: colors.textSecondary },
    value: { ...typography.bodySmall, color: colors.text },
    code: { ...typography.mono, letterSpacing: 0, fontFamily: monospace },
  });
