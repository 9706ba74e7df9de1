import { container } from '@/app/container';
import { onForeground } from '@/platform/runtime/foreground';
import { beforeWalletReset, onAccountGone } from '@/services/reset/farewells';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { rootStackOf } from './rootStack';
import { showProposals } from './showProposals';
import { showRequests } from './showRequests';

/** Connects the service with the screens and the wallet's life, then starts it. Gives what disconnects them. */
export function startWalletConnect(): () => void {
  const service = WalletConnectService.getInstance();
  const stack = rootStackOf(container);
  const stops = [
    showProposals(service, stack),
    showRequests(service, stack),
    beforeWalletReset(() => service.endAllSessions()),
    onAccountGone(async ({ address }, departure) => {
      if (departure === 'deleted') await service.withdrawAccount(address);
    }),
    onForeground(() => service.reconnect()),
  ];
  service.initialize();
  return () => stops.forEach((stop) => stop());
}

export const openRequests = () => WalletConnectService.getInstance().openRequests();
