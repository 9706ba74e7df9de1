import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { type ReactNode, useEffect, useEffectEvent, useMemo, useRef } from 'react';
import { SectionList, StyleSheet, Text, View } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { useRefresh } from '@/components/hooks/useRefresh';
import { useTakesLong } from '@/components/hooks/useTakesLong';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { loadAddressNames } from '@/components/names/useAddressName';
import type { NetworkId } from '@/services/network/networks';
import type { TransactionRecord } from '@/services/network/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import type { History } from '@/stores/wallet/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatRecentTime } from '@/utils/dateFormat';
import type { RouteParamList } from '@/navigation/routes';
import { HistoryFooter } from './HistoryFooter';
import { completeRows, groupByTime } from './historySections';
import { feesOf, listedRows } from './listedRows';
import { EmptyHistory, type EmptyHistoryProps } from './EmptyHistory';
import { UpdatingIndicator } from '@/components/ui/content/UpdatingIndicator';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { TransactionListItem } from './TransactionListItem';
import { serializeTransactionForNavigation } from '@/navigation/transactionRoute';
import { transferredAssetId, useTransferredAssets } from './useTransferredAssets';

interface HistoryListProps extends Pick<EmptyHistoryProps, 'emptyTitle' | 'emptyText'> {
  account: { id: string; address: string };
  networkId: NetworkId;
  history: History;
  /** Scrolls with the list. */
  header?: ReactNode;
  onRefresh: () => Promise<unknown>;
  onLoadMore: () => void;
}

/**
 * A list of transactions, grouped by time. Pressing one opens its details. With `useHistoryLoading` its screen renders
 * regularly, which keeps the times true.
 */
export function HistoryList({
  account,
  networkId,
  history,
  header,
  onRefresh,
  onLoadMore,
  ...emptyTexts
}: HistoryListProps) {
  const styles = useThemedStyles(createStyles);
  const { updateActivity } = useAuth();
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const { transactions, outcome, isLoading, hasMore, nextToken, completeSince } = history;
  const takesLong = useTakesLong(isLoading);
  const assets = useTransferredAssets(account, networkId, transactions);
  const rows = useMemo(
    () => completeRows(listedRows(transactions), completeSince),
    [transactions, completeSince],
  );
  useEffect(() => {
    const addresses = rows.flatMap(({ from, to }) => [from, to]);
    loadAddressNames(addresses, networkId);
  }, [rows, networkId]);
  const today = new Date().setHours(0, 0, 0, 0);
  const sections = useMemo(() => groupByTime(rows, new Date(today)), [rows, today]);

  // Strangers can fill pages with transfers that are not listed. The end of the list is only reported if it grows
  const lastCount = useRef(0);
  const skipPageWithoutRows = useEffectEvent(() => {
    if (hasMore && rows.length === lastCount.current) onLoadMore();
    lastCount.current = rows.length;
  });
  useEffect(() => skipPageWithoutRows(), [nextToken]);

  const { isRefreshing, refresh } = useRefresh(async () => {
    await onRefresh();
    updateActivity();
  });

  const open = useStableCallback((transaction: TransactionRecord) => {
    const assetId = transferredAssetId(transaction);
    const asset = assets.get(assetId);
    const { fee = 0n, guardFee } = feesOf(transaction, transactions);
    navigate('TransactionDetail', {
      transaction: serializeTransactionForNavigation({ ...transaction, fee }),
      guardFee: guardFee ? String(guardFee) : undefined,
      assetName: asset?.symbol ?? 'units',
      assetId,
      accountAddress: account.address,
      decimals: asset?.decimals,
      networkId,
    });
  });

  const isEmpty = sections.length === 0 && !hasMore;
  const isWaiting = !outcome || (isRefreshing && outcome === 'failed');
  return (
    <SectionList
      sections={sections}
      keyExtractor={({ id, assetId, from, to, amount, copy }) =>
        [id, assetId, from, to, amount, copy].join()
      }
      renderItem={({ item, index, section }) => (
        <View
          style={[
            styles.row,
            index === 0 && styles.first,
            index === section.data.length - 1 && styles.last,
          ]}
        >
          <TransactionListItem
            transaction={item}
            time={formatRecentTime(item.timestamp)}
            activeAccountAddress={account.address}
            networkId={networkId}
            asset={assets.get(transferredAssetId(item))}
            onPress={open}
          />
        </View>
      )}
      renderSectionHeader={({ section }) => (
        <View style={styles.heading}>
          <Text accessibilityRole="header" style={styles.period}>
            {section.title}
          </Text>
          {section === sections[0] && takesLong && <UpdatingIndicator text="Updating..." />}
        </View>
      )}
      stickySectionHeadersEnabled={false}
      ListHeaderComponent={
        <>
          {header}
          {!isEmpty && outcome === 'failed' && (
            <RetryNotice
              text="The history could not be updated. Transactions may be missing."
              onRetry={refresh}
            />
          )}
        </>
      }
      ListEmptyComponent={
        isEmpty ? (
          <EmptyHistory
            {...emptyTexts}
            {...(takesLong && { emptyText: 'Updating...' })}
            state={isWaiting ? 'waiting' : outcome === 'failed' ? 'failed' : 'empty'}
            onRetry={refresh}
          />
        ) : undefined
      }
      ListFooterComponent={
        isEmpty ? undefined : <HistoryFooter {...history} onLoadMore={onLoadMore} />
      }
      onEndReached={isEmpty ? undefined : onLoadMore}
      onEndReachedThreshold={1}
      refreshing={isRefreshing}
      onRefresh={refresh}
      onScrollBeginDrag={updateActivity}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.content, { paddingBottom: useBottomPadding() }]}
    />
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { paddingHorizontal: spacing.md },
    heading: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      paddingTop: spacing.md,
      paddingBottom: spacing.sm,
    },
    period: { ...typography.bodySmall, fontWeight: '600', color: colors.textSecondary },
    row: { overflow: 'hidden', backgroundColor: colors.glassBackground },
    first: { borderTopLeftRadius: borderRadius.lg, borderTopRightRadius: borderRadius.lg },
    last: { borderBottomLeftRadius: borderRadius.lg, borderBottomRightRadius: borderRadius.lg },
  });
