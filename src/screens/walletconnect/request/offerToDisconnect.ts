import { showDialog } from '@/platform/dialogs/dialogs';
import type { WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { errorMessage } from '@/utils/errors/errorMessage';

const REJECTIONS_BEFORE_OFFER = 5;

/**
 * Offers to disconnect a dApp after several rejected requests. Each request opens a screen above all others, so a dApp
 * that sends a new one after each rejection would make the wallet unusable, including the list of connected dApps.
 */
export function offerToDisconnect(request: WalletConnectRequestEvent): void {
  const service = WalletConnectService.getInstance();
  const { rejections } = service.requests;
  const session = service.getSessionOf(request);
  // An exact comparison, so that further rejections don't open the dialog again
  if (rejections.countFor(request.topic) !== REJECTIONS_BEFORE_OFFER || !session) return;
  const disconnect = () =>
    service.disconnectSession(session).catch((error) => showDialog('Error', errorMessage(error)));
  showDialog(
    'Disconnect Session',
    `${session.peerMetadata.name} goes on sending requests. Do you want to disconnect from it?`,
    [
      { text: 'Cancel', style: 'cancel', onPress: () => rejections.reset() },
      { text: 'Disconnect', style: 'destructive', onPress: () => void disconnect() },
    ],
  );
}
