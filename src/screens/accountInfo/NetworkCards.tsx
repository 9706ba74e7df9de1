import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { formatUpdateTime } from '@/components/assets/formatUpdateTime';
import { NetworkDot } from '@/components/networks/NetworkLabel';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import {
  AVAILABLE_NETWORKS,
  getNetworkConfig,
  type NetworkId,
  shortNetworkName,
} from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { formatCurrency, formatNativeBalance } from '@/utils/numbers/formatting';
import type { Portfolio } from './portfolio';
import { getKeyExpirationInfo } from './rounds';
import type { Participations } from './useOnChainInfo';

const withTwoDecimals = (amount: bigint | number) =>
  formatNativeBalance(amount, undefined, { decimals: 2, showTrailingZeros: true });

export function NetworkBreakdown({ networks }: Pick<Portfolio, 'networks'>) {
  if (networks.length === 0) return null;
  return (
    <DetailCard title="Network Breakdown">
      {networks.map(({ networkId, amount, assetCount, value }) => (
        <NetworkBlock key={networkId} networkId={networkId}>
          <DetailRow
            label="Balance"
            value={formatCoinsWithSymbol(amount, networkId, withTwoDecimals)}
          />
          <DetailRow label="Assets" value={String(assetCount)} />
          <DetailRow label="Value" value={value === undefined ? '--' : formatCurrency(value)} />
        </NetworkBlock>
      ))}
    </DetailCard>
  );
}

export function Consensus(props: { participations: Participations; onRetry: () => void }) {
  const styles = useThemedStyles(createStyles);
  const hasFailed = Object.keys(props.participations).length === 0;
  if (hasFailed) return <RetryNotice text="The networks did not answer." onRetry={props.onRetry} />;
  return (
    <DetailCard title="Consensus Participation">
      {AVAILABLE_NETWORKS.map((networkId) => {
        const record = props.participations[networkId];
        return (
          record && (
            <NetworkBlock key={networkId} networkId={networkId}>
              <Text style={styles.line}>
                {record.isOutdated ? `Status at ${formatUpdateTime(record.readAt)}: ` : 'Status: '}
                <Text style={styles.status}>
                  {record.isOnline ? 'Online (Participating)' : 'Offline'}
                </Text>
              </Text>
              {getKeyExpirationInfo(record).map((line) => (
                <Text key={line} style={styles.line}>
                  {line}
                </Text>
              ))}
            </NetworkBlock>
          )
        );
      })}
    </DetailCard>
  );
}

function NetworkBlock({ networkId, children }: { networkId: NetworkId; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.block}>
      <View style={styles.heading}>
        <View style={styles.badge}>
          <NetworkDot networkId={networkId} />
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.symbol}>
            {getNetworkConfig(networkId).currency}
          </Text>
        </View>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.name}>
          {shortNetworkName(networkId)} Network
        </Text>
      </View>
      {children}
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    block: {
      gap: spacing.xs,
      paddingTop: spacing.sm + spacing.xs,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    badge: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      paddingHorizontal: spacing.sm,
      paddingVertical: 2,
      borderRadius: borderRadius.sm,
      backgroundColor: colors.surfacePressed,
    },
    symbol: { ...typography.caption, fontWeight: '600', color: colors.text },
    name: { ...typography.bodySmall, flexShrink: 1, fontWeight: '600', color: colors.text },
    line: { ...typography.bodySmall, color: colors.textSecondary },
    status: { fontWeight: '600', color: colors.text },
  });
