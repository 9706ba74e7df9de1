import { onReconnection } from '@/platform/http/reconnections';
import { onForeground } from '@/platform/runtime/foreground';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { beforeWalletReset, onAccountRemoved } from '@/services/reset/cleanups';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { showProposals } from './showProposals';
import { showRequests } from './showRequests';

/** Starts the service and connects it with the screens and the wallet. */
export function startWalletConnect(): void {
  const service = WalletConnectService.getInstance();
  const removeDeletedAccounts = () =>
    service
      .removeDeletedAccounts(MultiAccountWalletService.getAllAccounts)
      .catch((error) => console.error('Failed to withdraw accounts from dApps:', error));
  showProposals(service);
  showRequests(service);
  beforeWalletReset(() => service.endAllSessions());
  onAccountRemoved(removeDeletedAccounts);
  onForeground(() => service.reconnect());
  onReconnection(() => service.reconnect());
  service.initialize();
  // Accounts may have been deleted while the phone was offline or in signer mode, or by restoring a backup
  void removeDeletedAccounts();
}

export const openRequests = () => WalletConnectService.getInstance().openRequests();
