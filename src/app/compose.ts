import { disableNetworkIf } from '@/platform/http/offline';
import { prepareFormatters } from '@/platform/runtime/prepareFormatters';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { loadExperimentalFlags } from '@/stores/experimentalStore';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { firstScreen } from './start/firstScreen';
import { prepareStart } from './start/prepareStart';
import { type StartupServices, initializeServices } from './start/startup';

/** After this time the first screen may never render, and an update may fix it. */
const FIRST_SCREEN_TIMEOUT = 10_000;

const startupServices: StartupServices = {
  getAppMode: getAppModeEarly,
  initializeNetwork: async () =>
    (await import('@/stores/networkStore')).useNetworkStore.getState().initializeNetwork(),
  readAccounts: async () => (await readWallet())?.accounts ?? [],
  startLinks: async () => (await import('./links/startLinks')).startLinks(),
  loadNotifications: async () => (await import('./start/notifications')).connectNotifications(),
  whenInterruptible: async () => (await import('./links/linkScreens')).linkScreens.whenReady(),
  startWalletConnect: async () => (await import('./dApps/startWalletConnect')).startWalletConnect(),
  openRequestQueue: async () => (await import('./dApps/startWalletConnect')).openRequests(),
  async startLedger() {
    const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
    await ledgerTransportService.initialize({ enableBle: true, enableUsb: true });
  },
};

/** Connects the services with the stores and screens, which they must not import. */
export function compose(): void {
  disableNetworkIf(getAppModeEarly().then((mode) => mode === 'signer'));
  prepareStart();
  void loadExperimentalFlags();
  void firstScreen.rendered
    .then(() => import('@/services/reset/deleteDataWithAccounts'))
    .then(({ deleteDataWithAccounts }) => deleteDataWithAccounts());
  firstScreen.rendered
    .then(() => import('./start/reportCorrections'))
    .then(({ reportCorrections }) => reportCorrections())
    .catch((error) => console.warn('Failed to look after earlier payments:', error));
  if (!__DEV__) {
    // The development server would have to build them all at each start
    void firstScreen.rendered
      .then(() => import('./start/preloadScreens'))
      .then(({ preloadScreens }) => preloadScreens());
  }
  // Not stopped with the app's window: Android may open another one for the same JavaScript
  void firstScreen.rendered.then(() => {
    prepareFormatters();
    import('@/components/lock/showDamagedWalletNotice')
      .then(({ showDamagedWalletNotice }) => showDamagedWalletNotice())
      .catch((error) => console.warn('Failed to look for damage:', error));
    import('@/components/lock/showMissingKeysNotice')
      .then(({ showMissingKeysNotice }) => showMissingKeysNotice())
      .catch((error) => console.warn('Failed to look for missing keys:', error));
    initializeServices(startupServices);
  });
  withTimeLimit(firstScreen.rendered, FIRST_SCREEN_TIMEOUT)
    .then(() => import('./start/watchUpdates'))
    .then(({ watchUpdates }) => watchUpdates())
    .catch((error) => console.warn('Failed to look for updates:', error));
}
