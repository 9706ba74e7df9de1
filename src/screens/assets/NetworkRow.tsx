import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { NetworkDot } from '@/components/networks/NetworkLabel';
import { Icon } from '@/components/ui/Icon';
import { type NativePrices, totalAmount } from '@/services/network/balances/assetValues';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import type { SourceBalance } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatAssetBalance } from '@/utils/numbers/formatting';
import { unknownText, valueText } from './assetTexts';

/** Below this `useScaledWidth()`, the amount doesn't fit beside the names. */
const MIN_WIDTH_BESIDE = 270;

interface NetworkRowProps {
  source: SourceBalance;
  prices: NativePrices;
  /** If missing, the row can't be pressed. */
  onPress?: (source: SourceBalance) => void;
}

/** The balance of an asset on one network. */
export function NetworkRow({ source, prices, onPress }: NetworkRowProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const { networkId, balance } = source;
  const { amount, decimals, isKnown } = totalAmount([source]);
  const content = (
    <NetworkAssetInfo
      networkId={networkId}
      symbol={symbolOf(balance, `Asset ${balance.assetId}`)}
      assetId={balance.assetId}
    >
      <Text style={styles.amount}>
        {isKnown ? formatAssetBalance(amount, decimals) : unknownText}
      </Text>
      <Text style={styles.detail}>{valueText([source], prices)}</Text>
    </NetworkAssetInfo>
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

interface NetworkAssetInfoProps {
  networkId: NetworkId;
  symbol: string;
  assetId: number;
  /** Shown on the right or, for large text, below. */
  children: ReactNode;
}

/** The name of a network, with the symbol and the id of the asset on it. */
export function NetworkAssetInfo({ networkId, symbol, assetId, children }: NetworkAssetInfoProps) {
  const styles = useThemedStyles(createStyles);
  const { name } = getNetworkConfig(networkId);
  const isNarrow = useScaledWidth() < MIN_WIDTH_BESIDE;
  return (
    <View style={[styles.info, !isNarrow && styles.sideBySide]}>
      <View style={styles.asset}>
        <NetworkDot networkId={networkId} size={10} />
        <View style={styles.names}>
          <Text style={styles.network}>{name}</Text>
          <Text numberOfLines={2} style={styles.detail}>
            {assetId === 0 ? symbol : `${symbol} • ID: ${assetId}`}
          </Text>
        </View>
      </View>
      <View style={[styles.right, !isNarrow && styles.limited]}>{children}</View>
    </View>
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
    info: { flex: 1 },
    sideBySide: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    asset: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      flexShrink: 1,
      flexGrow: 1,
    },
    names: { flexShrink: 1 },
    network: { ...typography.body, fontWeight: '600', color: colors.text },
    detail: { ...typography.bodySmall, color: colors.textMuted },
    right: { alignSelf: 'flex-end', alignItems: 'flex-end', gap: spacing.xs / 2 },
    limited: { maxWidth: '60%', alignSelf: 'center' },
    amount: { ...typography.body, fontWeight: '600', textAlign: 'right', color: colors.text },
  });
