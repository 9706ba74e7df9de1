import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';

import { formatPastTime } from '@/utils/dateFormat';
import { Icon } from '@/components/ui/Icon';
import { ListRow } from '@/components/ui/rows/ListRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { openLink } from '@/platform/sharing/openLink';
import { getTransactionUrl } from '@/services/network/explorer';
import type { NetworkId } from '@/services/network/networks';
import type { OpenPayment } from '@/services/transactions/send/lookUp/openPayments';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';

interface OpenPaymentsProps {
  address: string;
  networkId: NetworkId;
  /** The payments are loaded again when it changes. */
  history: readonly unknown[];
}

const explorerTexts = {
  cannot: 'Cannot open the block explorer',
  failed: 'Failed to open the block explorer',
};

const titleOf = ({ status }: OpenPayment): string => {
  if (!status) return 'Cannot Be Checked Now';
  return status === 'expired' ? 'Expired: nothing was sent' : 'Not Confirmed Yet';
};

/** Payments that were sent but aren't in the history: they are pending or have expired. */
export function OpenPayments({ address, networkId, history }: OpenPaymentsProps) {
  const { warning, textMuted } = useThemeColors();
  const key = `${address} ${networkId}`;
  const [loaded, setLoaded] = useState<{ key: string; payments: OpenPayment[] }>();

  useEffect(() => {
    let isCurrent = true;
    // Loaded on demand: decoding signed transactions needs a large library
    void import('@/services/transactions/send/lookUp/openPayments')
      .then(({ findOpenPayments }) => findOpenPayments(address, networkId))
      .then((payments) => isCurrent && setLoaded({ key, payments }))
      .catch((error) => console.error('Failed to look for open payments:', error));
    return () => {
      isCurrent = false;
    };
  }, [address, networkId, key, history]);

  if (loaded?.key !== key || loaded.payments.length === 0) return null;
  return (
    <View style={styles.list}>
      {loaded.payments.map((payment) => (
        <GlassCard
          key={payment.transactionId}
          onPress={() =>
            openLink(getTransactionUrl(payment.transactionId, networkId), explorerTexts)
          }
        >
          <ListRow
            wraps
            picture={<Icon name="time-outline" size={28} color={warning} />}
            title={titleOf(payment)}
            subtitle={[payment.summary, formatPastTime(payment.sentAt)].filter(Boolean).join(', ')}
            right={<Icon name="open-outline" size={18} color={textMuted} />}
          />
        </GlassCard>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ list: { gap: spacing.sm, marginTop: spacing.md } });
