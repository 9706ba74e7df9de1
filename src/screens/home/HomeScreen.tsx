import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { AddAccountModal } from '@/components/accounts/add/AddAccountModal';
import { NewTransactions } from '@/components/assets/NewTransactions';
import { OnboardingOptionsModal } from '@/components/accounts/add/OnboardingOptionsModal';
import { WalletUnreadable } from '@/components/lock/WalletUnreadable';
import { lazyComponent } from '@/components/ui/lazyComponent';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import type { MultiNetworkAssetBalance } from '@/services/network/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useAssetFilterSettings } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import {
  useAddAccountSheet,
  useOnboardingOptionsSheet,
} from '@/components/accounts/add/accountRoutes';
import type { RouteParamList } from '@/navigation/routes';
import { AssetFilterModal } from './filter/AssetFilterModal';
import { AssetList } from './assets/AssetList';
import { applyAssetFilter, resetAssetFilter } from './filter/changeAssetFilter';
import { Claims } from './Claims';
import { Entrance } from './Entrance';
import { HomeActions } from './HomeActions';
import { useHomeAccount } from './useHomeAccount';
import { LoadingValueCard, ValueCard } from './ValueCard';
import { WelcomeCard } from './WelcomeCard';

/** Loaded on demand: the code for signing is too large to load with the first screen. */
const AssetOptInModal = lazyComponent('AssetOptInModal', () => import('./optIn/AssetOptInModal'));

const UpdateOffer = lazyComponent('UpdateOffer', () => import('./updates/UpdateBanner'));

/** The first screen of the app: the value of the active account, and its assets. */
export function HomeScreen() {
  const styles = useThemedStyles(createStyles);
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const { updateActivity } = useAuth();
  const { account, walletLoadState, loadState, isUpdating, isRefreshing, ...home } =
    useHomeAccount();
  const { refresh } = home;
  const isWalletLoading = walletLoadState === 'running';
  const [sheet, setSheet] = useState<'accounts' | 'filter' | 'optIn'>();
  const [isOptInNeeded, setIsOptInNeeded] = useState(false);
  /** The account for which everything above the asset list is known, so that the list won't move. */
  const [settledAddress, setSettledAddress] = useState<string>();
  const closeSheet = () => setSheet(undefined);
  const settings = useAssetFilterSettings();
  const addAccount = useAddAccountSheet();
  const firstAccount = useOnboardingOptionsSheet();

  const openAsset = (asset: MultiNetworkAssetBalance) =>
    navigate('MultiNetworkAsset', {
      assetName: asset.name || asset.symbol || `Asset ${asset.assetId}`,
      assetId: asset.assetId,
      accountId: account!.id,
      mappingId: asset.mappingId,
      networkId: asset.primaryNetwork,
    });

  // A wallet that can't be read still exists, so don't offer to set up a new one
  if (walletLoadState === 'failed' && !account)
    return <WalletUnreadable onRetry={home.retryWallet} />;

  return (
    <SafeAreaView edges={['top']} style={styles.screen}>
      <UniversalHeader
        title="Zun Wallet"
        subtitle="All Networks"
        onAccountSelectorPress={() => setSheet('accounts')}
      />
      {account && !isWalletLoading ? (
        <AssetList
          accountId={account.id}
          isLoading={loadState === 'running'}
          isHeaderSettled={settledAddress === account.address}
          header={
            <>
              <UpdateOffer />
              <NewTransactions accountId={account.id} onFound={home.update} />
              <Entrance order={0}>
                <ValueCard
                  accountId={account.id}
                  loadState={loadState}
                  isUpdating={isUpdating}
                  onRetry={refresh}
                />
              </Entrance>
              <Entrance order={1}>
                <HomeActions />
              </Entrance>
              <Claims
                key={account.address}
                address={account.address}
                isRefreshing={isRefreshing}
                onReady={() => setSettledAddress(account.address)}
              />
            </>
          }
          onFilter={() => setSheet('filter')}
          onAdd={() => {
            setIsOptInNeeded(true);
            setSheet('optIn');
          }}
          onPressAsset={openAsset}
          isRefreshing={isRefreshing}
          onRefresh={refresh}
          onScrollBeginDrag={updateActivity}
        />
      ) : (
        <ScrollView contentContainerStyle={styles.welcome}>
          {isWalletLoading ? (
            <Entrance order={3}>
              <LoadingValueCard text="Loading wallet..." />
            </Entrance>
          ) : (
            <WelcomeCard onStart={firstAccount.open} />
          )}
        </ScrollView>
      )}
      <AccountListModal
        isVisible={sheet === 'accounts'}
        onClose={closeSheet}
        onAddAccount={() => {
          closeSheet();
          addAccount.open();
        }}
      />
      <AssetFilterModal
        visible={sheet === 'filter'}
        currentSettings={settings}
        onClose={closeSheet}
        onApply={applyAssetFilter}
        onReset={resetAssetFilter}
      />
      {isOptInNeeded && (
        <AssetOptInModal visible={sheet === 'optIn'} onClose={closeSheet} onSuccess={refresh} />
      )}
      <AddAccountModal {...addAccount.sheet} />
      <OnboardingOptionsModal {...firstAccount.sheet} />
    </SafeAreaView>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1 },
    welcome: { padding: spacing.md },
  });
