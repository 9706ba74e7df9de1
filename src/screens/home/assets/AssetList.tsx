import { type ReactElement, useCallback, useDeferredValue, useMemo } from 'react';
import { RefreshControl, StyleSheet, Text, View } from 'react-native';

import Animated from 'react-native-reanimated';

import { RowList } from '@/components/ui/layout/RowList';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import {
  useAssetFilterSettings,
  useAssetNetworkFilter,
  useMultiNetworkBalance,
  useWalletSettings,
} from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { useHomeEntrance } from '@/screens/home/Entrance';
import { AssetListHeader } from './AssetListHeader';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';
import { useAssetRowHeight } from './useAssetRowHeight';
import { listedAssets } from '@/components/assets/listedAssets';
import { MultiNetworkAssetItem } from './MultiNetworkAssetItem';

interface AssetListProps {
  accountId: string;
  isLoading: boolean;
  /** Shown above the assets, and scrolls with them. */
  header: ReactElement;
  /** Until then no assets are shown, which the header would push down. */
  isHeaderSettled: boolean;
  onFilter: () => void;
  onAdd: () => void;
  onPressAsset: (asset: MultiNetworkAssetBalance) => void;
  isRefreshing: boolean;
  onRefresh: () => void;
  onScrollBeginDrag: () => void;
}

const noPrices = {};

/** The account's assets on both networks. */
export function AssetList({
  accountId,
  isLoading,
  header,
  isHeaderSettled,
  onFilter,
  onAdd,
  onPressAsset,
  isRefreshing,
  onRefresh,
  onScrollBeginDrag,
}: AssetListProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const entrance = useHomeEntrance(2);
  const rowHeight = useAssetRowHeight();
  const latestBalance = useMultiNetworkBalance(accountId).balance;
  // Sorted and rendered at low priority
  const balance = useDeferredValue(isHeaderSettled ? latestBalance : undefined);
  const settings = useAssetFilterSettings();
  const networkFilter = useAssetNetworkFilter();
  const numberLocale = useWalletSettings()?.numberLocale;
  const rows = useMemo(
    () => listedAssets(balance, settings, networkFilter),
    [balance, settings, networkFilter],
  );
  const nativePrices = balance?.perNetworkPrices ?? noPrices;
  const handlePress = useStableCallback(onPressAsset);
  const renderRow = useCallback(
    (asset: MultiNetworkAssetBalance) => (
      <MultiNetworkAssetItem
        asset={asset}
        nativePrices={nativePrices}
        networkFilter={networkFilter}
        onPress={handlePress}
      />
    ),
    [nativePrices, networkFilter, handlePress],
  );

  return (
    <RowList
      key={numberLocale} // a new number format changes every row
      rows={rows}
      rowHeight={rowHeight}
      renderRow={renderRow}
      rowsStyle={[styles.card, entrance]}
      header={
        <View style={styles.header}>
          {header}
          <Animated.View style={[styles.card, styles.top, entrance]}>
            <AssetListHeader
              hasThreshold={Boolean(settings.balanceThreshold || settings.valueThreshold)}
              onFilter={onFilter}
              onAdd={onAdd}
            />
          </Animated.View>
        </View>
      }
      footer={
        <Animated.View style={[styles.card, styles.end, entrance]}>
          {rows.length === 0 &&
            (!balance && (isLoading || latestBalance) ? (
              <ListSkeleton label="Loading assets..." showsLabel />
            ) : (
              <Text style={styles.empty}>
                {balance ? 'No assets found' : 'Assets could not be loaded'}
              </Text>
            ))}
        </Animated.View>
      }
      contentContainerStyle={styles.content}
      showsVerticalScrollIndicator={false}
      refreshControl={
        <RefreshControl refreshing={isRefreshing} onRefresh={onRefresh} tintColor={primary} />
      }
      onScrollBeginDrag={onScrollBeginDrag}
    />
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    // Space for the round button above the tabs, which must not cover the last asset
    content: { padding: spacing.md, paddingBottom: spacing.xxl },
    header: { gap: spacing.md },
    // Not blurred, because the blur behind every row would be rendered again while scrolling
    card: { backgroundColor: colors.glassBackground },
    top: { borderTopLeftRadius: borderRadius.lg, borderTopRightRadius: borderRadius.lg },
    end: {
      minHeight: borderRadius.lg,
      borderBottomLeftRadius: borderRadius.lg,
      borderBottomRightRadius: borderRadius.lg,
    },
    empty: {
      ...typography.body,
      paddingVertical: spacing.xl,
      textAlign: 'center',
      color: colors.textMuted,
    },
  });
