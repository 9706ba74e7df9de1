import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { FlatList, RefreshControl, StyleSheet, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { Screen } from '@/components/ui/layout/Screen';
import type { RouteParamList } from '@/navigation/routes';
import { toSerializableClaimableItem } from '@/services/claims/claimableItem';
import { useDisplayedClaimableItems, useVisibleClaimableItems } from '@/stores/claimableStore';
import { useActiveAccount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { ClaimableTokenItem } from './ClaimableTokenItem';
import { Counts, HiddenToggle, PendingBanner } from './ListSummary';
import { useClaimableList } from './useClaimableList';

/** The tokens that others have allowed the active account to take. */
export function ClaimableTokensScreen() {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { navigate, goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const isNarrow = useScaledWidth() < NARROW;
  const list = useClaimableList(useActiveAccount()?.address);
  const items = useDisplayedClaimableItems();
  const claimable = useVisibleClaimableItems().filter(({ isClaimable }) => isClaimable);
  const claimAll = () =>
    navigate('ClaimAllConfirmation', { items: claimable.map(toSerializableClaimableItem) });

  return (
    <Screen>
      <UniversalHeader
        title="Claimable Tokens"
        showBackButton
        onBackPress={goBack}
        showAccountSelector={false}
        rightAction={
          claimable.length > 0 && (
            <GlassButton
              size="sm"
              icon={isNarrow ? undefined : 'flash'}
              label="Claim All"
              onPress={claimAll}
            />
          )
        }
      />
      <HiddenToggle />
      <FlatList
        data={items}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <ClaimableTokenItem
            item={item}
            onPress={() =>
              navigate('ClaimToken', { claimableItem: toSerializableClaimableItem(item) })
            }
          />
        )}
        ListHeaderComponent={
          <View style={styles.header}>
            {list.isPending && <PendingBanner />}
            {items.length > 0 && list.hasFailed && (
              <RetryNotice text="This list could not be updated." onRetry={list.reload} />
            )}
            {items.length > 0 && <Counts claimable={claimable.length} />}
          </View>
        }
        ListEmptyComponent={list.isRefreshing ? undefined : <NoItems {...list} />}
        refreshControl={
          <RefreshControl
            refreshing={list.isRefreshing}
            onRefresh={list.refresh}
            tintColor={primary}
          />
        }
        contentContainerStyle={[styles.content, { paddingBottom: useBottomPadding() }]}
      />
    </Screen>
  );
}

function NoItems({ isLoading, hasFailed, reload }: ReturnType<typeof useClaimableList>) {
  if (isLoading && !hasFailed) return <PageLoading text="Loading claimable tokens..." />;
  return hasFailed ? (
    <PageNotice
      icon="cloud-offline-outline"
      text="Your claimable tokens could not be loaded. Check your connection."
      onRetry={reload}
    />
  ) : (
    <PageNotice
      icon="gift-outline"
      title="No Claimable Tokens"
      text="When someone approves tokens for you to claim, they will appear here."
    />
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm, padding: spacing.md },
    header: { gap: spacing.sm },
  });
