import { StyleSheet, Text, View } from 'react-native';

import { BigAmount } from '@/components/ui/content/BigAmount';
import type { NetworkId } from '@/services/network/networks';
import type { Cost, Sent } from '@/services/transactions/review/cost';
import type { Gain } from '@/services/transactions/review/gain';
import { isNft } from '@/services/transactions/review/describeTokenCall';
import { joinIds } from '@/services/transactions/review/details';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { Nft, TokenAmount } from '@/services/transactions/review/types';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import {
  formatMinimumWithSymbol,
  formatWholeBalance,
  formatSumWithSymbol,
  formatNft,
} from '@/services/transactions/review/formatWithSymbol';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { useWorth } from './useWorth';

interface CostOverviewProps {
  cost: Cost;
  /** What the account gets in return. */
  gain?: Gain;
  labels: TokenLabels;
  /** Its prices decide which token comes first. */
  accountId?: string;
}

/**
 * Everything that an account may lose on one network, added up for all transactions of a request: first the coin, then
 * what is worth most.
 */
export function CostOverview({ cost, gain, labels, accountId }: CostOverviewProps) {
  const styles = useThemedStyles(createStyles);
  const { networkId, nfts, allowed, controllers, called, fee } = cost;
  const worth = useWorth(accountId, networkId);
  const isCoin = (sent: Sent) => Number(sent.token.kind === 'native');
  const sent = [...cost.sent].sort((a, b) => isCoin(b) - isCoin(a) || worth(b) - worth(a));
  const sentItems = [
    ...sent.map((transfer) =>
      (transfer.includesRemainder ? formatWholeBalance : formatSumWithSymbol)(
        transfer,
        labels,
        networkId,
      ),
    ),
    ...nfts.map(formatNft),
  ];
  const formatGain = gain?.isMinimum ? formatMinimumWithSymbol : formatSumWithSymbol;
  const gainItems = gain?.amounts.map((amount) => formatGain(amount, labels, networkId));
  const compared = gainItems && [...sentItems, ...gainItems];
  return (
    <View style={styles.content}>
      <CostSection caption="You send" items={sentItems} compared={compared} />
      <CostSection
        caption="You let others take"
        items={allowed.map(({ what }) => formatItem(what, labels, networkId))}
      />
      <CostSection
        caption="You hand over"
        items={controllers.length > 0 ? ['Control of the account'] : []}
      />
      {gainItems && (
        <CostSection
          caption={gain?.isMinimum ? 'You get at least' : 'You claim'}
          items={gainItems}
          compared={compared}
        />
      )}
      {called.length > 0 && (
        <Text style={styles.text}>
          {called.length > 1
            ? `If you have deposits in applications ${joinIds(called)}, or have let them take tokens, these may be moved too.`
            : `If you have deposits in application ${called[0]}, or have let it take tokens, these may be moved too.`}
        </Text>
      )}
      <Text style={styles.text}>{`Network fee: ${formatCoinsWithSymbol(fee, networkId)}`}</Text>
    </View>
  );
}

const formatItem = (what: TokenAmount | Nft, labels: TokenLabels, networkId?: NetworkId) =>
  isNft(what) ? formatNft(what) : formatSumWithSymbol(what, labels, networkId);

interface CostSectionProps {
  caption: string;
  items: string[];
  /** The items of all sections that have the same size. */
  compared?: string[];
}

function CostSection({ caption, items, compared }: CostSectionProps) {
  const styles = useThemedStyles(createStyles);
  if (items.length === 0) return null;
  return (
    <View style={styles.section}>
      <Text style={styles.caption}>{caption}</Text>
      {items.map((item, i) => (
        <BigAmount key={i} text={item} others={compared} align="left" />
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    section: { gap: spacing.xs },
    caption: { ...typography.caption, color: colors.textSecondary },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
