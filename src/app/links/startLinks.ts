import { CommonActions } from '@react-navigation/native';
import { navigateUnasked, navigationRef, onNavigation } from '@/app/navigationRef';
import { rootStack } from '@/app/rootStack';
import { isDoNotDisturb } from '@/components/hooks/useDoNotDisturb';
import { onIncomingLink } from '@/platform/links/incomingLinks';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { onlyOpensWallet } from '@/services/deeplink/arc0090/parser';
import { DeepLinkService } from '@/services/deeplink/DeepLinkService';
import { notificationService } from '@/services/notifications/notificationService';
import { beforeWalletReset } from '@/services/reset/cleanups';
import { transactionHooks } from '@/services/transactions/transactionHooks';
import { isWalletConnectRequestUri } from '@/services/walletconnect/uri';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { onUnlockStateChange } from '@/stores/auth/lockState';
import { useExperimentalStore } from '@/stores/experimentalStore';
import { useNetworkStore } from '@/stores/networkStore';
import { useWalletStore } from '@/stores/walletStore';
import { isAssetName } from './isAssetName';
import { linkScreens, canOpenScreen } from './linkScreens';

/** Starts the link router and connects it with the app. */
export function startLinks(): void {
  const router = DeepLinkService.getInstance();
  router.initialize({
    ...linkScreens,
    currentNetwork: () => useNetworkStore.getState().currentNetwork,
    switchNetwork: (networkId) => useNetworkStore.getState().switchNetwork(networkId),
    readWallet: () => MultiAccountWalletService.getCurrentWallet(),
    setActiveAccount: (accountId) => useWalletStore.getState().setActiveAccount(accountId),
    isMessagingEnabled: () => useExperimentalStore.getState().messagingEnabled,
    isAssetName,
    pair,
  });
  const routePending = () => router.setUnlockState(canOpenScreen());
  /** Waits until the user has closed the result of a payment. */
  const routePendingUnlessPaid = () => {
    if (!canOpenScreen() || navigationRef.getCurrentRoute()?.name !== 'TransactionResult')
      routePending();
  };
  onUnlockStateChange(routePendingUnlessPaid);
  rootStack.onChange(routePendingUnlessPaid);
  beforeWalletReset(async () => router.forgetPending());
  const receiveOpeningLink = onIncomingLink((link) => {
    if (onlyOpensWallet(link)) return;
    // Whoever opens a link has left the proposal without a decision, often to press the dApp's button again
    const isProposalOpen = rootStack.routes()?.at(-1)?.name === 'WalletConnectSessionProposal';
    if (isProposalOpen && !isDoNotDisturb()) navigateUnasked(CommonActions.goBack());
    router.receiveLink(link);
    routePending();
  });
  onNavigation('ready', receiveOpeningLink);
  notificationService.setNotificationTapHandler((tap) => {
    // The notification may be about a payment that is newer than the balances
    const parties = [tap.sender, tap.receiver].filter((party) => typeof party === 'string');
    if (tap.type !== 'message') transactionHooks.reloadBalances?.(parties);
    router.receiveTap(tap);
    routePending();
  });
}

/** The dApp's proposal, the list of connected dApps or an error then replaces the waiting screen. */
function pair(uri: string): Promise<void> {
  if (!isWalletConnectRequestUri(uri))
    linkScreens.open({ screen: 'WalletConnectPairing', params: { uri: 'wc:' } }); // without its key
  return WalletConnectService.getInstance().pair(uri);
}
