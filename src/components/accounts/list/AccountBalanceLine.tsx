import { StyleSheet, Text } from 'react-native';

import { useCurrentNetworkConfig } from '@/stores/networkStore';
import { useAccountBalance, useMultiNetworkBalance } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatNativeBalance } from '@/utils/numbers/formatting';

interface AccountBalanceLineProps {
  accountId: string;
  /** Shown in place of the wallet's amount; numbers are base units. */
  given?: number | bigint | string;
}

/** An account's native coins on the current network. */
export function AccountBalanceLine({ accountId, given }: AccountBalanceLineProps) {
  const styles = useThemedStyles(createStyles);
  const { id, nativeToken } = useCurrentNetworkConfig();
  const { balance, isLoading, error } = useAccountBalance(accountId);
  // The home screen may know the amount from its view of both networks
  const merged = useMultiNetworkBalance(accountId).balance?.perNetworkAmounts[id];
  const amount = given ?? balance?.amount ?? merged;

  let text = 'Loading...';
  if (amount === undefined && error) text = 'Unavailable';
  if (amount !== undefined && !isLoading) {
    text = `${typeof amount === 'string' ? amount : formatNativeBalance(amount)} ${nativeToken}`;
  }
  return (
    <Text numberOfLines={1} style={[styles.text, amount === undefined && styles.unknown]}>
      {text}
    </Text>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    unknown: { fontWeight: '400', color: colors.textMuted },
  });
