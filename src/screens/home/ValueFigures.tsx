import { StyleSheet, Text, View } from 'react-native';

import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import { AVAILABLE_NETWORKS, shortNetworkName } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE, typography } from '@/theme/tokens';
import { largestFittingSize } from '@/theme/fittingSize';
import { useThemedStyles } from '@/theme/useTheme';
import { formatCurrency } from '@/utils/numbers/formatting';
import type { KnownValue } from '@/services/network/balances/assetValues';

export function ValueFigures({ total, perNetwork }: KnownValue) {
  const styles = useThemedStyles(createStyles);
  const text = formatValue(total);
  const totalWidth = useScaledWidth(CARD_PADDING, MAX_FONT_SCALE);
  const fontSize = largestFittingSize(text, totalSizes, totalWidth);
  const values = AVAILABLE_NETWORKS.map((networkId) => formatValue(perNetwork[networkId]));
  const availableWidth = useScaledWidth(CARD_PADDING + 32) / values.length;
  // Values are never truncated. If they don't fit side by side, they are below each other, at the same total height
  const isStacked = values.some((value) => !largestFittingSize(value, [valueSize], availableWidth));
  return (
    <>
      <Text
        maxFontSizeMultiplier={MAX_FONT_SCALE}
        style={[styles.total, { fontSize: fontSize ?? totalSizes.at(-1) }]}
      >
        {text}
      </Text>
      <View style={[styles.networks, isStacked && styles.stacked]}>
        {AVAILABLE_NETWORKS.map((networkId, index) => (
          <View
            key={networkId}
            accessible
            style={isStacked ? styles.line : [styles.network, index > 0 && styles.secondNetwork]}
          >
            <Text numberOfLines={1} style={styles.label}>
              {shortNetworkName(networkId)}
            </Text>
            <Text style={[styles.value, isStacked && styles.smaller]}>{values[index]}</Text>
          </View>
        ))}
      </View>
    </>
  );
}

const formatValue = (value?: number) => (value === undefined ? '--' : formatCurrency(value));

/** A placeholder with the height of `ValueFigures`. */
export function ValueSkeleton({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label={text}>
      <View style={styles.totalPlaceholder}>
        <Skeleton width="60%" height={36} />
      </View>
      <View style={styles.networks}>
        <Text style={styles.loading}>{text}</Text>
      </View>
    </SkeletonGroup>
  );
}

const totalSizes = [44, 32, 24, 18];
const valueSize = typography.body.fontSize;
const CARD_PADDING = 68;
const TOTAL_HEIGHT = 56;
const NETWORKS_HEIGHT = 44;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    totalPlaceholder: { height: TOTAL_HEIGHT, justifyContent: 'center' },
    total: { ...typography.display, lineHeight: TOTAL_HEIGHT, color: colors.text },
    networks: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: NETWORKS_HEIGHT,
      marginTop: spacing.sm,
    },
    stacked: { flexDirection: 'column', alignItems: 'stretch' },
    line: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.sm,
    },
    smaller: { fontSize: typography.bodySmall.fontSize, flexShrink: 0 },
    network: { flex: 1 },
    secondNetwork: {
      paddingLeft: spacing.md,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.border,
    },
    label: {
      ...typography.caption,
      flexShrink: 1,
      textTransform: 'uppercase',
      color: colors.textMuted,
    },
    value: { ...typography.body, fontWeight: '600', color: colors.text },
    loading: { ...typography.bodySmall, color: colors.textMuted },
  });
