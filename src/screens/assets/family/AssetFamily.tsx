import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type {
  MultiNetworkAssetBalance,
  MultiNetworkBalance,
  SourceBalance,
} from '@/services/network/types';
import { SwapService } from '@/services/swap/SwapService';
import { useIsSwapEnabled } from '@/stores/experimentalStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { BalanceNotice } from '@/components/assets/BalanceNotice';
import type { AssetRouteParams, RouteParamList } from '@/navigation/routes';
import { AssetActions } from '@/screens/assets/AssetActions';
import { AssetCard } from '@/screens/assets/AssetCard';
import { assetPictures } from '@/components/assets/assetPictures';
import { amountText, valueText } from '@/screens/assets/assetTexts';
import { missingTwins } from './missingTwins';
import { MissingTwinRow } from './MissingTwinRow';
import { NetworkBalances } from '@/screens/assets/NetworkBalances';
import { useAuthorisedTask } from '@/components/signing/task/useAuthorisedTask';
import type { LoadState } from '@/stores/wallet/types';
import { useTwinOptIn } from './useTwinOptIn';

interface AssetFamilyProps {
  asset: AssetRouteParams;
  row: MultiNetworkAssetBalance;
  balance: MultiNetworkBalance;
  loadState: LoadState;
  onReload: () => Promise<void>;
}

/** An asset with all its twins, including those that the account could opt into. */
export function AssetFamily({ asset, row, balance, loadState, onReload }: AssetFamilyProps) {
  const { assetName, accountId, mappingId } = asset;
  const { sourceBalances: sources } = row;
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const { authorise, modal } = useAuthorisedTask();
  const { optIn, pendingTwin } = useTwinOptIn({
    address: balance.address,
    authorise,
    reload: onReload,
  });
  const canSwap = useIsSwapEnabled() && SwapService.isSwapAvailable(row.primaryNetwork);
  const mapping = TokenMappingService.getInstance()
    .getCachedMappings()
    .find((family) => family.mappingId === row.mappingId);

  const open = ({ networkId, balance: { assetId } }: SourceBalance) =>
    navigate('AssetDetail', { assetName, assetId, accountId, networkId, mappingId });

  return (
    <>
      <AssetCard
        pictures={assetPictures(row.imageUrl, sources)}
        name={row.name || assetName}
        isVerified={row.verified === 1}
        caption="Combined Balance"
        amount={`${amountText(sources)} ${symbolOf(row)}`}
        value={valueText(sources, balance.perNetworkPrices)}
      >
        <BalanceNotice accountId={accountId} loadState={loadState} onRetry={onReload} />
      </AssetCard>
      {/* The current primary asset of the row, which may have changed since the screen was opened */}
      <AssetActions
        asset={{ ...asset, assetId: row.assetId, networkId: row.primaryNetwork }}
        canSwap={canSwap}
        withTwins
      />
      <NetworkBalances
        title="Balances by Network"
        subtitle="Tap a network to view transactions"
        sources={sources}
        prices={balance.perNetworkPrices}
        onPress={open}
      >
        {missingTwins(mapping, balance).map((twin) => (
          <MissingTwinRow
            key={`${twin.networkId}-${twin.assetId}`}
            twin={twin}
            isBusy={pendingTwin === twin}
            onOptIn={optIn}
          />
        ))}
      </NetworkBalances>
      {sources.length > 1 && (
        <View style={styles.hint}>
          <Icon name="information-circle-outline" size={20} color={textMuted} />
          <Text style={styles.hintText}>
            This asset is available on multiple networks. Tap a network above to view its
            transaction history and network-specific details.
          </Text>
        </View>
      )}
      <UnifiedAuthModal {...modal} />
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    hint: { flexDirection: 'row', gap: spacing.sm, paddingHorizontal: spacing.sm },
    hintText: { ...typography.bodySmall, flex: 1, color: colors.textMuted },
  });
