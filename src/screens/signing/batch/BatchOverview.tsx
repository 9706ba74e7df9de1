import { StyleSheet, Text, View } from 'react-native';

import { NetworkDot } from '@/components/networks/NetworkMark';
import { BigAmount } from '@/components/ui/content/BigAmount';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { sumOutflow } from '@/services/transactions/review/outflow';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';
import { writeAll, writeAmount, writeCoins } from '@/services/transactions/review/writeAmount';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface BatchOverviewProps {
  items: readonly TransactionSummaryItem[];
  labels: TokenLabels;
}

/** The whole batch at a glance: on which network, what leaves the account, for which fee. */
export function BatchOverview({ items, labels }: BatchOverviewProps) {
  const styles = useThemedStyles(createStyles);
  const networkIds = [...new Set(items.flatMap(({ networkId }) => networkId ?? []))];
  const { sent, fees } = sumOutflow(items);
  if (items.length === 0) {
    return <Text style={styles.text}>There are no transactions in this request.</Text>;
  }
  return (
    <GlassCard>
      {networkIds.map((id) => (
        <Network key={id} id={id} />
      ))}
      {sent.length > 0 && (
        <View style={styles.sent}>
          <Text style={styles.caption}>You send</Text>
          {sent.map(({ networkId, amount, takesTheRest }) => {
            const text = (takesTheRest ? writeAll : writeAmount)(amount, labels, networkId);
            return <BigAmount key={text} text={text} align="left" />;
          })}
        </View>
      )}
      {fees.map(([networkId, fee]) => (
        <Text key={String(networkId)} style={styles.text}>
          {`Network fee: ${writeCoins(fee, networkId)}`}
        </Text>
      ))}
    </GlassCard>
  );
}

function Network({ id }: { id: NetworkId }) {
  const styles = useThemedStyles(createStyles);
  const { name, currency } = getNetworkConfig(id);
  return (
    <View style={styles.network}>
      <NetworkDot networkId={id} />
      <Text style={styles.name}>{name}</Text>
      <Text style={styles.caption}>{`Currency: ${currency}`}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    network: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    name: { ...typography.body, flex: 1, fontWeight: '600', color: colors.text },
    caption: { ...typography.caption, color: colors.textSecondary },
    sent: { marginVertical: spacing.sm },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
