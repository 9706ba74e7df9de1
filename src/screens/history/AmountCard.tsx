import { StyleSheet, Text, View } from 'react-native';

import { BigAmount } from '@/components/ui/content/BigAmount';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatExactAmount } from '@/utils/numbers/formatting';
import { describeTransaction, tokenIdText } from '@/components/history/describeTransaction';
import type { RouteTransaction } from '@/navigation/transactionRoute';

interface AmountCardProps {
  transaction: RouteTransaction;
  accountAddress: string;
  assetName: string;
  assetId: number;
  decimals?: number;
}

/** The direction and the amount of a confirmed transaction. */
export function AmountCard({
  transaction,
  accountAddress,
  assetName,
  assetId,
  decimals = 0,
}: AmountCardProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const { label, icon, color, sign } = describeTransaction(transaction, accountAddress, colors);
  const amount = formatExactAmount(transaction.amount, assetId === 0 ? 6 : decimals);
  const tokenId = tokenIdText(assetId, transaction.type === 'arc200-transfer');
  return (
    <GlassCard padding="lg">
      <View style={styles.card}>
        <View style={[styles.direction, { backgroundColor: withAlpha(color, 0.1) }]}>
          <Icon name={icon} size={16} color={color} />
          <Text style={[styles.label, { color }]}>{label}</Text>
        </View>
        {sign !== undefined && <BigAmount text={`${sign}${amount} ${assetName}`} color={color} />}
        {tokenId && <Text style={styles.statusText}>{tokenId}</Text>}
        <View style={styles.status}>
          <Icon name="checkmark-circle" size={20} color={colors.success} />
          <Text style={styles.statusText}>Confirmed</Text>
        </View>
      </View>
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    card: { alignItems: 'center', gap: spacing.md },
    direction: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.xs,
      borderRadius: borderRadius.pill,
    },
    label: { ...typography.bodySmall, fontWeight: '600' },
    status: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs },
    statusText: { ...typography.bodySmall, color: colors.textSecondary },
  });
