import { MultiAccountWalletService } from '../services/accounts/MultiAccountWalletService';
import { useNetworkStore } from '../stores/networkStore';
import { getAppModeEarly } from '../stores/remoteSignerStore';
import { useWalletStore } from '../stores/walletStore';
import { setLocaleSource } from '../utils/formatting';
import type { StartupServices } from './startup';

export const startupServices: StartupServices = {
  getAppMode: getAppModeEarly,
  initializeNetwork: () => useNetworkStore.getState().initializeNetwork(),
  readAccounts: async () => (await MultiAccountWalletService.getCurrentWallet())?.accounts ?? [],
};

/** Connects services, which know nothing above them, with the stores and screens. */
export function compose(): void {
  setLocaleSource(() => useWalletStore.getState().wallet?.settings.numberLocale);
}
