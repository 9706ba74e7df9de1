import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { transactionHooks } from '@/services/transactions/send/transactionHooks';
import { loadExperimentalFlags } from '@/stores/experimentalStore';
import { useNetworkStore } from '@/stores/networkStore';
import { getAppModeEarly } from '@/stores/remoteSignerStore';
import { useWalletStore } from '@/stores/walletStore';
import { setLocaleSource } from '@/utils/numbers/formatting';
import { prepareStart } from './startRoute';
import type { StartupServices } from './startup';

export const startupServices: StartupServices = {
  getAppMode: getAppModeEarly,
  initializeNetwork: () => useNetworkStore.getState().initializeNetwork(),
  readAccounts: async () => (await MultiAccountWalletService.getCurrentWallet())?.accounts ?? [],
  startLinks: async () => (await import('./links/startLinks')).startLinks(),
  loadNotifications: async () => (await import('./notifications')).connectNotifications(),
  startWalletConnect: async () => (await import('./dApps/startWalletConnect')).startWalletConnect(),
  openRequestQueue: async () => (await import('./dApps/startWalletConnect')).openRequests(),
  async startLedger() {
    const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
    await ledgerTransportService.initialize({ enableBle: true, enableUsb: true });
  },
};

/** Connects services, which know nothing above them, with the stores and screens. */
export function compose(): void {
  prepareStart();
  void loadExperimentalFlags();
  setLocaleSource(() => useWalletStore.getState().wallet?.settings.numberLocale);
  transactionHooks.reloadBalances = reloadBalancesAt;
  void import('@/services/reset/accountTraces').then((traces) => traces.watchDeletions());
}

/** Of the wallet's own accounts among the addresses. */
function reloadBalancesAt(addresses: string[]): void {
  const { wallet, loadAccountBalance, loadMultiNetworkBalance } = useWalletStore.getState();
  for (const { id, address } of wallet?.accounts ?? []) {
    if (!addresses.includes(address)) continue;
    void loadAccountBalance(id, true);
    void loadMultiNetworkBalance(id, true);
  }
}
