import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { StyleSheet, Text } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Screen } from '@/components/ui/layout/Screen';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useCurrentNetwork } from '@/stores/networkStore';
import { useAccounts, useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { HistoryList } from '@/components/history/HistoryList';
import { shortNetworkName } from '@/services/network/networks';
import type { RouteParamList } from '@/navigation/routes';
import { networksText } from '@/screens/assets/assetTexts';
import { findSourceBalance, findRow } from '@/screens/assets/findInBalance';
import { HoldingOverview } from './HoldingOverview';
import { useAssetRemoval } from './useAssetRemoval';
import { useAuthorisedTask } from '@/components/signing/task/useAuthorisedTask';
import { NewTransactions } from '@/components/assets/NewTransactions';
import { useHoldings } from '@/screens/assets/useHoldings';
import { useTokenHistory } from './useTokenHistory';

/** An asset on one network: its balance and its transactions. */
export function AssetDetailScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'AssetDetail'>>();
  const { assetName, assetId, accountId } = params;
  const navigation = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const currentNetwork = useCurrentNetwork();
  const networkId = params.networkId ?? currentNetwork;
  const address = useAccounts().find(({ id }) => id === accountId)?.address ?? '';

  const { balance, loadState, reload, update } = useHoldings(params);
  const holding = findSourceBalance(balance, assetId, networkId);
  const { history, ...transactions } = useTokenHistory({
    accountId,
    assetId,
    networkId,
    holding,
    params,
    isHoldingKnown: !!holding || loadState !== 'running',
  });
  const family = params.networkId ? undefined : findRow(balance, { ...params, networkId });
  const twins = family?.isMapped ? family.sourceBalances : [];

  const { authorise, isProcessing, modal } = useAuthorisedTask();
  const remove = useAssetRemoval({
    assetName,
    holding,
    address,
    authorise,
    reload,
    onRemoved() {
      if (!navigation.isFocused()) return; // the user has left the screen in the meantime
      const { multiNetworkBalance: remaining } =
        useWalletStore.getState().accountStates[accountId] ?? {};
      // Without twins, the previous screen has nothing to show either
      if (findRow(remaining, { ...params, networkId })) navigation.goBack();
      else navigation.popToTop();
    },
  });

  return (
    <Screen>
      <NewTransactions accountId={accountId} onFound={update} />
      <UniversalHeader
        title={assetName}
        subtitle={twins.length > 0 ? networksText(twins) : shortNetworkName(networkId)}
        showBackButton
        showAccountSelector={false}
        onBackPress={() => navigation.goBack()}
      />
      <HistoryList
        account={{ id: accountId, address }}
        networkId={networkId}
        history={history}
        header={
          <>
            <HoldingOverview
              balance={balance}
              holding={holding}
              twins={twins}
              loadState={loadState}
              asset={{ ...params, networkId }}
              onRetry={reload}
            />
            {remove && (
              <GlassButton
                variant="danger"
                size="sm"
                icon="remove-circle-outline"
                label={isProcessing ? 'Removing...' : 'Remove Asset'}
                disabled={isProcessing}
                onPress={remove}
                style={styles.remove}
              />
            )}
            <Text accessibilityRole="header" style={styles.title}>
              Transactions
            </Text>
          </>
        }
        emptyTitle="No transactions yet"
        emptyText="Transactions for this asset will appear here when they occur."
        onRefresh={() => Promise.all([reload(), transactions.reload()])}
        onLoadMore={transactions.loadMore}
      />
      <UnifiedAuthModal {...modal} />
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    remove: { alignSelf: 'center', marginTop: spacing.md },
    title: {
      ...typography.heading3,
      alignSelf: 'flex-start',
      marginTop: spacing.lg,
      color: colors.text,
    },
  });
