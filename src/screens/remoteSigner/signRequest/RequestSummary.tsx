import { useMemo, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { TransactionDetails } from '@/components/signing/review/TransactionDetails';
import { useCompleteReview } from '@/components/signing/review/useCompleteReview';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** Shows the number of transactions in a request and their total fee. A press on it lists the transactions. */
export function RequestSummary({ request }: { request: RemoteSignerRequest }) {
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  const [isOpen, setIsOpen] = useState(false);
  const review = useMemo(() => reviewTransactions(request.txns.map(({ b }) => b)), [request]);
  const { items, labels } = useCompleteReview(review.items);
  const title = `${items.length} Transaction${items.length > 1 ? 's' : ''}`;
  const fees = items.reduce((sum, { fee }) => sum + fee, 0n);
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
          items.map((item, i) => (
            <View key={i} style={[styles.rows, styles.entry]}>
              <DetailRow label="Type" value={item.title} />
              <TransactionDetails item={item} labels={labels} />
            </View>
          ))}
        <DetailRow
          label="Total Fee"
          value={formatCoinsWithSymbol(fees, networkOfGenesisHash(request.gh))}
        />
      </View>
    </GlassCard>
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
