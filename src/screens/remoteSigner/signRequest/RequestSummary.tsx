import { useMemo, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { useTokenLabels } from '@/components/signing/review/useTokenLabels';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { DecodedRequestTransaction } from '@/services/signer/decodeTransaction';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { TokenAmount } from '@/services/transactions/review/types';
import {
  formatWithSymbol,
  formatCoinsWithSymbol,
} from '@/services/transactions/review/formatWithSymbol';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Shows the number of transactions in a request and their total fee. A press on it lists the transactions. */
export function RequestSummary({ request }: { request: RemoteSignerRequest }) {
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  const [isOpen, setIsOpen] = useState(false);
  const transactions = useMemo(
    () => RemoteSignerService.decodeRequestTransactions(request),
    [request],
  );
  const items = useMemo(() => reviewTransactions(request.txns.map(({ b }) => b)).items, [request]);
  const { labels } = useTokenLabels(items);
  const title = `${transactions.length} Transaction${transactions.length > 1 ? 's' : ''}`;
  const fees = transactions.reduce((sum, { fee }) => sum + fee, 0n);
  return (
    <GlassCard>
      <View style={styles.rows}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={title}
          aria-expanded={isOpen}
          hitSlop={12}
          onPress={() => setIsOpen(!isOpen)}
          style={styles.header}
        >
          <Text style={styles.title}>{title}</Text>
          <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={20} color={textSecondary} />
        </Pressable>
        {isOpen &&
          transactions.map((transaction, i) => (
            <TransactionRows
              key={i}
              transaction={transaction}
              amount={items[i]!.amount}
              labels={labels}
            />
          ))}
        <DetailRow
          label="Total Fee"
          value={formatCoinsWithSymbol(fees, networkOfGenesisHash(request.gh))}
        />
      </View>
    </GlassCard>
  );
}

interface TransactionRowsProps {
  transaction: DecodedRequestTransaction;
  amount?: TokenAmount;
  labels: TokenLabels;
}

function TransactionRows({ transaction, amount, labels }: TransactionRowsProps) {
  const { type, sender, receiver, fee, genesisHash } = transaction;
  const styles = useThemedStyles(createStyles);
  const networkId = networkOfGenesisHash(genesisHash);
  return (
    <View style={[styles.rows, styles.entry]}>
      <DetailRow label="Type" value={type} />
      <DetailRow label="From" value={formatAddress(sender)} variant="code" />
      {!!receiver && <DetailRow label="To" value={formatAddress(receiver)} variant="code" />}
      {!!amount?.amount && (
        <DetailRow label="Amount" value={formatWithSymbol(amount, labels, networkId)} />
      )}
      <DetailRow label="Fee" value={formatCoinsWithSymbol(fee, networkId)} />
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    rows: { gap: spacing.sm },
    header: { flexDirection: 'row', alignItems: 'center' },
    title: { ...typography.body, flex: 1, fontWeight: '600', color: colors.text },
    entry: {
      paddingBottom: spacing.sm,
      borderBottomWidth: StyleSheet.hairlineWidth,
      borderBottomColor: colors.border,
    },
  });
