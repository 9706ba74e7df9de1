import { StyleSheet, Text, View } from 'react-native';

import { DetailRow } from '@/components/ui/rows/DetailRow';
import type { LedgerField } from '@/services/ledger/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** What the user has to compare with the display of the Ledger. */
export function LedgerFields({ fields }: { fields: readonly LedgerField[] }) {
  const styles = useThemedStyles(createStyles);
  if (fields.length === 0) return null;
  return (
    <View style={styles.fields}>
      <Text style={styles.title}>Your Ledger must show:</Text>
      {fields.map(({ label, value, meaning }) => (
        <DetailRow
          key={label}
          variant="code"
          label={label}
          value={meaning ? `${value} (${meaning})` : value}
        />
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    fields: { alignSelf: 'stretch', gap: spacing.xs },
    title: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
  });
