import { StyleSheet, Text, View } from 'react-native';

import { useTextRoom } from '@/components/hooks/useTextRoom';
import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import { AVAILABLE_NETWORKS, shortNetworkName } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { fittingSize } from '@/theme/fittingSize';
import { useThemedStyles } from '@/theme/useTheme';
import { formatCurrency } from '@/utils/numbers/formatting';
import type { KnownValue } from '@/services/network/balances/assetValues';

export function ValueFigures({ total, perNetwork }: KnownValue) {
  const styles = useThemedStyles(createStyles);
  const text = textOf(total);
  const fontSize = fittingSize(text, totalSizes, useTextRoom(CARD_EDGES));
  return (
    <>
      <Text style={[styles.total, { fontSize: fontSize ?? totalSizes.at(-1) }]}>{text}</Text>
      <View style={styles.networks}>
        {AVAILABLE_NETWORKS.map((networkId, index) => (
          <View
            key={networkId}
            accessible
            style={[styles.network, index > 0 && styles.secondNetwork]}
          >
            <Text style={styles.label}>{shortNetworkName(networkId)}</Text>
            <Text numberOfLines={1} style={styles.value}>
              {textOf(perNetwork[networkId])}
            </Text>
          </View>
        ))}
      </View>
    </>
  );
}

const textOf = (value?: number) => (value === undefined ? '--' : formatCurrency(value));

/** As high as the figures that will take its place. */
export function ValueSkeleton({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label={text}>
      <View style={styles.place}>
        <Skeleton width="60%" height={36} />
      </View>
      <View style={styles.networks}>
        <Text style={styles.loading}>{text}</Text>
      </View>
    </SkeletonGroup>
  );
}

const totalSizes = [44, 32, 24, 18];
const CARD_EDGES = 68;
const TOTAL_HEIGHT = 56;
const NETWORKS_HEIGHT = 44;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    place: { height: TOTAL_HEIGHT, justifyContent: 'center' },
    total: { ...typography.display, lineHeight: TOTAL_HEIGHT, color: colors.text },
    networks: {
      flexDirection: 'row',
      alignItems: 'center',
      minHeight: NETWORKS_HEIGHT,
      marginTop: spacing.sm,
    },
    network: { flex: 1 },
    secondNetwork: {
      paddingLeft: spacing.md,
      borderLeftWidth: StyleSheet.hairlineWidth,
      borderLeftColor: colors.border,
    },
    label: { ...typography.caption, textTransform: 'uppercase', color: colors.textMuted },
    value: { ...typography.body, fontWeight: '600', color: colors.text },
    loading: { ...typography.bodySmall, color: colors.textMuted },
  });
