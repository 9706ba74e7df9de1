import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useState } from 'react';
import { RefreshControl, ScrollView, StyleSheet, Text, View } from 'react-native';

import { Icon } from '../../components/Icon';
import { PageNotice } from '../../components/PageNotice';
import { Screen } from '../../components/Screen';
import { UniversalHeader } from '../../components/UniversalHeader';
import { useEndSpace } from '../../components/useEndSpace';
import type { SourceBalance } from '../../services/network/types';
import { useAuth } from '../../stores/AuthProvider';
import type { Theme } from '../../theme/theme';
import { useThemeColors, useThemedStyles } from '../../theme/useTheme';
import { LoadNotice } from '../home/LoadNotice';
import type { HomeStackParamList } from '../routes';
import { AssetActions } from './AssetActions';
import { AssetCard } from './AssetCard';
import { AssetCardSkeleton } from './AssetCardSkeleton';
import { assetPictures } from './assetPictures';
import { amountText, networksText, symbolOf, valueText } from './assetTexts';
import { findRow } from './findHolding';
import { NetworkBalances } from './NetworkBalances';
import { useHoldings } from './useHoldings';

/** One asset and its twins: what there is of it on both networks together, and on each. */
export function MultiNetworkAssetScreen() {
  const { params } = useRoute<RouteProp<HomeStackParamList, 'MultiNetworkAsset'>>();
  const { assetName, accountId, mappingId } = params;
  const navigation = useNavigation<NavigationProp<HomeStackParamList>>();
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  const { updateActivity } = useAuth();
  const { balance, loadState, reload } = useHoldings(accountId);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const endSpace = useEndSpace();
  const row = findRow(balance, params);
  const isMissing = !row && loadState === 'done';

  async function refresh() {
    setIsRefreshing(true);
    await reload();
    setIsRefreshing(false);
    updateActivity();
  }

  const open = ({ networkId, balance: { assetId } }: SourceBalance) =>
    navigation.navigate('AssetDetail', { assetName, assetId, accountId, networkId, mappingId });

  return (
    <Screen>
      <UniversalHeader
        title={isMissing ? 'Asset Not Found' : assetName}
        subtitle={row && networksText(row.sourceBalances)}
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
      />
      {row && balance ? (
        <ScrollView
          refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
          contentContainerStyle={[styles.content, { paddingBottom: endSpace }]}
        >
          <AssetCard
            pictures={assetPictures(row.imageUrl, row.sourceBalances)}
            name={row.name || assetName}
            isVerified={row.verified === 1}
            caption="Combined Balance"
            amount={`${amountText(row.sourceBalances)} ${symbolOf(row)}`}
            value={valueText(row.sourceBalances, balance.perNetworkPrices)}
          >
            <LoadNotice accountId={accountId} loadState={loadState} onRetry={refresh} />
          </AssetCard>
          <AssetActions
            asset={{
              assetName,
              // The first of the twins, which may be another than when the screen was opened
              assetId: row.assetId,
              networkId: row.primaryNetwork,
              accountId,
              mappingId,
            }}
          />
          <NetworkBalances
            title="Balances by Network"
            subtitle="Tap a network to view transactions"
            sources={row.sourceBalances}
            prices={balance.perNetworkPrices}
            onPress={open}
          />
          {row.sourceBalances.length > 1 && (
            <View style={styles.hint}>
              <Icon name="information-circle-outline" size={20} color={textMuted} />
              <Text style={styles.hintText}>
                This asset is available on multiple networks. Tap a network above to view its
                transaction history and network-specific details.
              </Text>
            </View>
          )}
        </ScrollView>
      ) : loadState === 'running' ? (
        <View style={styles.content}>
          <AssetCardSkeleton />
        </View>
      ) : loadState === 'failed' ? (
        <PageNotice
          icon="cloud-offline-outline"
          title="Your balance could not be loaded"
          text="Check your connection, then try again."
          onRetry={refresh}
        />
      ) : (
        <PageNotice icon="search-outline" text="This asset could not be found in your balance." />
      )}
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    hint: { flexDirection: 'row', gap: spacing.sm, paddingHorizontal: spacing.sm },
    hintText: { ...typography.bodySmall, flex: 1, color: colors.textMuted },
  });
