import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useCurrentBalance } from '@/components/assets/useCurrentBalance';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { useCurrentNetworkConfig } from '@/stores/networkStore';
import { useActiveAccount, useCoinAmount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatCoins, getCurrencySymbol } from '@/utils/numbers/formatting';

/** What the account has of the current network's coin. The last known amount stays while it is loaded again. */
export function BalanceCard() {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { currency } = useCurrentNetworkConfig();
  const accountId = useActiveAccount()?.id;
  const { loadState } = useCurrentBalance(accountId);
  const amount = useCoinAmount(accountId);
  if (!accountId) return null;
  return (
    <GlassCard style={styles.card}>
      {amount !== undefined || loadState !== 'running' ? (
        <>
          <Text style={styles.caption}>Current Balance</Text>
          <Text numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
            {amount === undefined ? '--' : formatCoins(amount)} {getCurrencySymbol(currency)}
          </Text>
        </>
      ) : (
        <View style={styles.loading}>
          <ActivityIndicator color={primary} />
          <Text style={styles.caption}>Loading wallet...</Text>
        </View>
      )}
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) => {
  const height = typography.bodySmall.lineHeight + typography.heading3.lineHeight;
  return StyleSheet.create({
    card: { width: '100%' },
    loading: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      height,
    },
    caption: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    amount: { ...typography.heading3, textAlign: 'center', color: colors.text },
  });
};
