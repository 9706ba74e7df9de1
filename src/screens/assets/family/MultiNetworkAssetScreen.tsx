import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { RefreshControl, ScrollView, StyleSheet, View } from 'react-native';

import { useRefresh } from '@/components/hooks/useRefresh';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { useAuth } from '@/stores/auth/AuthProvider';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { AssetCardSkeleton } from '@/screens/assets/AssetCardSkeleton';
import { AssetFamily } from './AssetFamily';
import { networksText } from '@/screens/assets/assetTexts';
import { findRow } from '@/screens/assets/findInBalance';
import { NewTransactions } from '@/components/assets/NewTransactions';
import { useHoldings } from '@/screens/assets/useHoldings';

/** An asset and its twins: the total balance, and the balance on each network. */
export function MultiNetworkAssetScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'MultiNetworkAsset'>>();
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const { updateActivity } = useAuth();
  const { balance, loadState, reload, update } = useHoldings(params);
  const endSpace = useBottomPadding();
  const row = findRow(balance, params);

  const { isRefreshing, refresh } = useRefresh(async () => {
    await reload();
    updateActivity();
  });

  return (
    <Screen>
      <NewTransactions accountId={params.accountId} onFound={update} />
      <UniversalHeader
        title={!row && loadState === 'done' ? 'Asset Not Found' : params.assetName}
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
          <AssetFamily
            asset={params}
            row={row}
            balance={balance}
            loadState={loadState}
            onReload={reload}
          />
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

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({ content: { gap: spacing.md, padding: spacing.md } });
