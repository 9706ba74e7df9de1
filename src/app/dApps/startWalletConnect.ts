import { onForeground } from '@/platform/runtime/foreground';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { beforeWalletReset, onAccountRemoved } from '@/services/reset/cleanups';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { showProposals } from './showProposals';
import { showRequests } from './showRequests';

/** Connects the service with the screens and the wallet's life, then starts it. Gives what disconnects them. */
export function startWalletConnect(): () => void {
  const service = WalletConnectService.getInstance();
  const removeDeletedAccounts = () =>
    service
      .withdrawGoneAccounts(MultiAccountWalletService.getAllAccounts)
      .catch((error) => console.error('Failed to withdraw accounts from dApps:', error));
  const stops = [
    showProposals(service),
    showRequests(service),
    beforeWalletReset(() => service.endAllSessions()),
    onAccountRemoved(removeDeletedAccounts),
    onForeground(() => service.reconnect()),
  ];
  service.initialize();
  // The last run may have been offline, in signer mode, or restarted by a restore before it was done
  void removeDeletedAccounts();
  return () => stops.forEach((stop) => stop());
}

export const openRequests = () => WalletConnectService.getInstance().openRequests();
