import { StyleSheet, Text, View } from 'react-native';

import type { AssetBalance } from '@/services/network/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** The id and the decimals of an asset. */
export function AssetFacts({ asset }: { asset: AssetBalance }) {
  const styles = useThemedStyles(createStyles);
  const { assetType, assetId, contractId, decimals, decimalsUnknown } = asset;
  const isToken = assetType === 'arc200';
  return (
    <View style={styles.facts}>
      <Caption label={isToken ? 'Contract ID:' : 'Asset ID:'} value={contractId ?? assetId} />
      {!decimalsUnknown && <Caption label="Decimals:" value={decimals} />}
    </View>
  );
}

function Caption({ label, value }: { label: string; value: number }) {
  const styles = useThemedStyles(createStyles);
  return (
    <Text style={styles.label}>
      {label} <Text style={styles.value}>{value}</Text>
    </Text>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    facts: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'center',
      columnGap: spacing.md,
      rowGap: spacing.xs,
      marginTop: spacing.md,
    },
    label: { ...typography.caption, color: colors.textMuted },
    value: { fontFamily: monospace, color: colors.textSecondary },
  });
