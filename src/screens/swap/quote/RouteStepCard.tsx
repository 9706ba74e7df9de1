import { StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { amountText } from '@/screens/swap/swapTexts';
import { SwapTokenIcon } from '@/screens/swap/tokens/SwapTokenIcon';
import type { NetworkId } from '@/services/network/networks';
import type { SwapToken } from '@/services/swap/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { RouteStep } from './routeSteps';

interface RouteStepCardProps {
  step: RouteStep;
  position: number;
  networkId: NetworkId;
}

/** A pool of the route, with its exchange and the tokens that go in and come out. */
export function RouteStepCard({ step, position, networkId }: RouteStepCardProps) {
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  const { pool, tokenIn, tokenOut } = step;

  // The amount is hidden if the token, and so its decimals, is unknown, or if the provider set it to "0" for "unknown"
  const side = (token: SwapToken | undefined, amount: string) => (
    <View style={styles.side}>
      <SwapTokenIcon token={token} networkId={networkId} size={32} />
      <Text numberOfLines={1} style={token ? styles.name : styles.amount}>
        {token?.symbol ?? 'Another token'}
      </Text>
      {token && amount !== '0' && (
        <Text style={styles.amount}>{amountText(amount, token.decimals)}</Text>
      )}
    </View>
  );

  return (
    <View style={styles.card}>
      <View style={styles.heading}>
        <View style={styles.badge}>
          <Text style={styles.position}>{position}</Text>
        </View>
        <Text numberOfLines={1} style={styles.name}>
          {pool.dex.toUpperCase()}
        </Text>
      </View>
      <View style={styles.sides}>
        {side(tokenIn, pool.inputAmount)}
        <View style={styles.arrow}>
          <Icon name="arrow-forward" size={20} color={textSecondary} />
        </View>
        {side(tokenOut, pool.outputAmount)}
      </View>
      <DetailRow label="Pool ID" value={pool.poolId} variant="code" />
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    card: {
      gap: spacing.sm,
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      borderWidth: 1,
      borderColor: colors.border,
    },
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    badge: {
      minWidth: 24,
      minHeight: 24,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.pill,
      backgroundColor: colors.buttonBackground,
    },
    position: { ...typography.caption, fontWeight: '700', color: colors.buttonText },
    sides: { flexDirection: 'row', gap: spacing.sm },
    side: { flex: 1, alignItems: 'center', gap: 2 },
    arrow: { height: 32, justifyContent: 'center' },
    name: { ...typography.bodySmall, flexShrink: 1, fontWeight: '600', color: colors.text },
    amount: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
