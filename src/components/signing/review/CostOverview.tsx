import { StyleSheet, Text, View } from 'react-native';

import { BigAmount } from '@/components/ui/content/BigAmount';
import type { NetworkId } from '@/services/network/networks';
import type { Cost } from '@/services/transactions/review/cost';
import { isNft } from '@/services/transactions/review/describeTokenCall';
import type { TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { Nft, TokenAmount } from '@/services/transactions/review/types';
import {
  writeAll,
  writeAmount,
  writeCoins,
  writeNft,
} from '@/services/transactions/review/writeAmount';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** All that may leave an account on one network, so that nothing hides among many transactions. */
export function CostOverview({ cost, labels }: { cost: Cost; labels: TokenLabels }) {
  const styles = useThemedStyles(createStyles);
  const { networkId, sent, nfts, allowed, controller, called, fee } = cost;
  return (
    <View style={styles.content}>
      <Part
        caption="You send"
        things={[
          ...sent.map((part) =>
            (part.takesTheRest ? writeAll : writeAmount)(part, labels, networkId),
          ),
          ...nfts.map(writeNft),
        ]}
      />
      <Part
        caption="You let others take"
        things={allowed.map(({ what }) => write(what, labels, networkId))}
      />
      <Part caption="You hand over" things={controller ? ['Control of the account'] : []} />
      {called.length > 0 && (
        <Text style={styles.text}>
          {`What you keep in ${called.length > 1 ? 'applications' : 'application'} ${called.join(', ')} may change too.`}
        </Text>
      )}
      <Text style={styles.text}>{`Network fee: ${writeCoins(fee, networkId)}`}</Text>
    </View>
  );
}

const write = (what: TokenAmount | Nft, labels: TokenLabels, networkId?: NetworkId) =>
  isNft(what) ? writeNft(what) : writeAmount(what, labels, networkId);

function Part({ caption, things }: { caption: string; things: string[] }) {
  const styles = useThemedStyles(createStyles);
  if (things.length === 0) return null;
  return (
    <View>
      <Text style={styles.caption}>{caption}</Text>
      {things.map((thing, i) => (
        <BigAmount key={i} text={thing} align="left" />
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    caption: { ...typography.caption, color: colors.textSecondary },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
