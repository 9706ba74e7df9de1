import { useMemo } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '../../components/GlassCard';
import { Skeleton, SkeletonGroup } from '../../components/Skeleton';
import { accountUsdValue, networkUsdValues } from '../../services/network/assetValues';
import { AVAILABLE_NETWORKS } from '../../services/network/networks';
import { useCurrentNetwork } from '../../stores/networkStore';
import { useAccountBalance, useMultiNetworkBalance } from '../../stores/walletStore';
import type { Theme } from '../../theme/theme';
import { useThemeColors, useThemedStyles } from '../../theme/useTheme';
import { formatCurrency } from '../../utils/formatting';
import { shortNetworkName } from './assets/rowTexts';
import { LoadNotice } from './LoadNotice';
import type { LoadState } from './useHomeAccount';

interface ValueCardProps {
  accountId: string;
  loadState: LoadState;
  onRetry: () => void;
}

/** What the account is worth on both networks together, and on each. */
export function ValueCard({ accountId, loadState, onRetry }: ValueCardProps) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const { total, perNetwork } = useAccountValue(accountId);
  return (
    <GlassCard padding="lg">
      <View style={styles.heading}>
        <Text style={styles.label}>Account Value</Text>
        {loadState === 'running' && total !== undefined && (
          <ActivityIndicator size="small" color={textMuted} accessibilityLabel="Updating" />
        )}
      </View>
      {total === undefined && loadState === 'running' ? (
        <ValueSkeleton text="Loading balance..." />
      ) : (
        <>
          {total !== undefined && <BigValue text={formatCurrency(total)} />}
          {perNetwork && (
            <View style={styles.networks}>
              {AVAILABLE_NETWORKS.map((networkId, index) => (
                <View key={networkId} style={[styles.network, index > 0 && styles.secondNetwork]}>
                  <Text style={styles.label}>{shortNetworkName(networkId)}</Text>
                  <Text numberOfLines={1} style={styles.networkValue}>
                    {formatCurrency(perNetwork[networkId])}
                  </Text>
                </View>
              ))}
            </View>
          )}
          <LoadNotice accountId={accountId} loadState={loadState} onRetry={onRetry} />
        </>
      )}
    </GlassCard>
  );
}

/** Of both networks or, until they have answered, of the current one as far as it is known. */
function useAccountValue(accountId: string) {
  const merged = useMultiNetworkBalance(accountId).balance;
  const single = useAccountBalance(accountId).balance;
  const networkId = useCurrentNetwork();
  return useMemo(() => {
    if (merged) {
      const perNetwork = networkUsdValues(merged);
      const total = Object.values(perNetwork).reduce((sum, value) => sum + value, 0);
      return { total, perNetwork };
    }
    return { total: single && accountUsdValue(single, networkId) };
  }, [merged, single, networkId]);
}

/** Long values are set smaller, so that they fit a narrow phone in one line. */
function BigValue({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  const size = text.length <= 10 ? styles.short : text.length <= 14 ? styles.long : styles.longest;
  return (
    <Text numberOfLines={1} adjustsFontSizeToFit style={[styles.value, size]}>
      {text}
    </Text>
  );
}

/** As high as the value and the networks that will stand in its place. */
export function ValueSkeleton({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <SkeletonGroup label={text}>
      <View style={[styles.valuePlace]}>
        <Skeleton width="60%" height={36} />
      </View>
      <View style={styles.networks}>
        <Text style={styles.loading}>{text}</Text>
      </View>
    </SkeletonGroup>
  );
}

const VALUE_HEIGHT = 56;
const NETWORKS_HEIGHT = 44;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, height: 20 },
    label: { ...typography.caption, textTransform: 'uppercase', color: colors.textMuted },
    valuePlace: { height: VALUE_HEIGHT, justifyContent: 'center' },
    value: { ...typography.display, lineHeight: VALUE_HEIGHT, color: colors.text },
    short: { fontSize: typography.display.fontSize * 0.9 },
    long: { fontSize: typography.heading1.fontSize },
    longest: { fontSize: typography.heading2.fontSize },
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
    networkValue: { ...typography.body, fontWeight: '600', color: colors.text },
    loading: { ...typography.bodySmall, color: colors.textMuted },
  });
