import { StyleSheet, Text, View } from 'react-native';

import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import type { MultiNetworkBalance, SourceBalance } from '@/services/network/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { BalanceNotice } from '@/components/assets/BalanceNotice';
import type { AssetRouteParams } from '@/navigation/routes';
import { AssetActions } from '@/screens/assets/AssetActions';
import { AssetCard } from '@/screens/assets/AssetCard';
import { AssetCardSkeleton } from '@/screens/assets/AssetCardSkeleton';
import { AssetFacts } from './AssetFacts';
import { assetPictures } from '@/components/assets/assetPictures';
import { amountText, unknownText, valueText } from '@/screens/assets/assetTexts';
import { NetworkBalances } from '@/screens/assets/NetworkBalances';
import type { LoadState } from '@/stores/wallet/types';
import { useCanSwap } from '@/screens/assets/useCanSwap';

interface HoldingOverviewProps {
  asset: AssetRouteParams & { networkId: NetworkId };
  balance?: MultiNetworkBalance;
  /** Missing if the account has none of the asset, as far as is known. */
  holding?: SourceBalance;
  /** Empty if the asset was opened for a single network. */
  twins: readonly SourceBalance[];
  loadState: LoadState;
  onRetry: () => void;
}

/** The balance of an asset on one network, and buttons for it. */
export function HoldingOverview({
  asset,
  balance,
  holding,
  twins,
  loadState,
  onRetry,
}: HoldingOverviewProps) {
  const styles = useThemedStyles(createStyles);
  const { assetName, assetId, accountId, networkId } = asset;
  const canSwap = useCanSwap(assetId, networkId);
  const held = holding?.balance;
  const sources = holding ? [holding] : [];
  const mayBeUnlisted =
    !held && balance?.lacksTokens && getNetworkConfig(networkId).features.arc200;
  const isKnown = balance?.perNetworkAmounts[networkId] !== undefined && !mayBeUnlisted;
  // Assets opened by a link are named like "Asset 7", which is not a unit
  const name = assetName === `Asset ${assetId}` ? '' : assetName;
  const unit = symbolOf(held ?? { name }, '');
  return (
    <View style={styles.overview}>
      {!balance && loadState === 'running' ? (
        <AssetCardSkeleton />
      ) : (
        <AssetCard
          pictures={assetPictures(held?.imageUrl, sources)}
          name={held?.name || assetName}
          isVerified={held?.verified === 1}
          isArc200={held?.assetType === 'arc200'}
          caption="Balance"
          amount={isKnown ? `${amountText(sources)} ${unit}`.trim() : unknownText}
          value={balance && isKnown ? valueText(sources, balance.perNetworkPrices) : undefined}
        >
          {held && assetId !== 0 && <AssetFacts asset={held} />}
          {isKnown && !held && (
            <Text style={styles.hint}>This account does not hold this asset.</Text>
          )}
          <BalanceNotice accountId={accountId} loadState={loadState} onRetry={onRetry} />
        </AssetCard>
      )}
      {balance && twins.length > 0 && (
        <NetworkBalances
          title="Per-Network Breakdown"
          sources={twins}
          prices={balance.perNetworkPrices}
        />
      )}
      <AssetActions asset={asset} canSwap={canSwap} />
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    overview: { gap: spacing.md, paddingTop: spacing.md },
    hint: {
      ...typography.bodySmall,
      marginTop: spacing.sm,
      textAlign: 'center',
      color: colors.textSecondary,
    },
  });
