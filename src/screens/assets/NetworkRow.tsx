import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NetworkDot } from '@/components/networks/NetworkMark';
import { Icon } from '@/components/ui/Icon';
import type { NativePrices } from '@/services/network/balances/assetValues';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { SourceBalance } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatAssetBalance } from '@/utils/numbers/formatting';
import { symbolOf, unknown, valueText } from './assetTexts';

interface NetworkRowProps {
  source: SourceBalance;
  prices: NativePrices;
  /** Without it the row only informs. */
  onPress?: (source: SourceBalance) => void;
}

/** What there is of an asset on one network. */
export function NetworkRow({ source, prices, onPress }: NetworkRowProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const { networkId, balance } = source;
  const content = (
    <>
      <NetworkPlace networkId={networkId} symbol={symbolOf(balance)} assetId={balance.assetId} />
      <View style={styles.amounts}>
        <Text style={styles.amount}>
          {balance.decimalsUnknown ? unknown : formatAssetBalance(balance.amount, balance.decimals)}
        </Text>
        <Text style={styles.detail}>{valueText([source], prices)}</Text>
      </View>
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onPress(source)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {content}
      <Icon name="chevron-forward" size={16} color={textMuted} />
    </Pressable>
  );
}

interface NetworkPlaceProps {
  networkId: NetworkId;
  symbol: string;
  assetId: number;
}

/** A network, and what the asset is there. */
export function NetworkPlace({ networkId, symbol, assetId }: NetworkPlaceProps) {
  const styles = useThemedStyles(createStyles);
  const { name } = getNetworkConfig(networkId);
  return (
    <>
      <NetworkDot networkId={networkId} size={10} />
      <View style={styles.place}>
        <Text style={styles.network}>{name}</Text>
        <Text numberOfLines={2} style={styles.detail}>
          {assetId === 0 ? symbol : `${symbol} • ID: ${assetId}`}
        </Text>
      </View>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: 64,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    place: { flexShrink: 1, flexGrow: 1 },
    network: { ...typography.body, fontWeight: '600', color: colors.text },
    detail: { ...typography.bodySmall, color: colors.textMuted },
    amounts: { maxWidth: '60%', alignItems: 'flex-end' },
    amount: { ...typography.body, fontWeight: '600', textAlign: 'right', color: colors.text },
  });
