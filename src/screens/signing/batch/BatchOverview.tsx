import { StyleSheet, Text, View } from 'react-native';

import { NamedAccount } from '@/components/accounts/NamedAccount';
import { NetworkDot } from '@/components/networks/NetworkLabel';
import { CostOverview } from '@/components/signing/review/CostOverview';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { AccountRecord } from '@/services/model/types';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { Gain } from '@/services/transactions/review/gain';
import type { Review } from '@/services/transactions/review/reviewTransactions';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import { useHasSeveralAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface BatchOverviewProps extends Pick<Review, 'items' | 'costs'> {
  gain?: Gain;
  labels: TokenLabels;
  account?: AccountRecord;
}

/** Summarises the batch: its networks, the account, what may leave it, what it gets, and the fees. */
export function BatchOverview({ items, costs, gain, labels, account }: BatchOverviewProps) {
  const styles = useThemedStyles(createStyles);
  const hasSeveralAccounts = useHasSeveralAccounts();
  const networkIds = [...new Set(items.flatMap(({ networkId }) => networkId ?? []))];
  if (items.length === 0) {
    return <Text style={styles.text}>There are no transactions in this request.</Text>;
  }
  return (
    <GlassCard>
      <View style={styles.content}>
        {networkIds.map((id) => (
          <Network key={id} id={id} />
        ))}
        {/* Its card is below all transactions, where hardly anybody scrolls */}
        {account && hasSeveralAccounts && <NamedAccount account={account} />}
        {costs.map((cost) => (
          <CostOverview
            key={String(cost.networkId)}
            cost={cost}
            gain={gain}
            labels={labels}
            accountId={account?.id}
          />
        ))}
        {items.some((item) => item.isSignedSeparately) && (
          <Text style={styles.text}>
            This counts transactions of yours that you are not signing now. You may have signed them
            before, and they go through together with these.
          </Text>
        )}
      </View>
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
    content: { gap: spacing.sm },
    network: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
    name: { ...typography.body, flexGrow: 1, fontWeight: '600', color: colors.text },
    caption: { ...typography.caption, color: colors.textSecondary },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
