import { showDialog } from '@/platform/dialogs/dialogs';
import type { WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { errorMessage } from '@/utils/errors/errorMessage';

const PATIENCE = 5;

/**
 * Each request covers whatever is on screen. A dApp that answers every refusal with the next one would keep its
 * user out of the wallet, and from where connections are ended: so that is offered here.
 */
export function offerToDisconnect(request: WalletConnectRequestEvent): void {
  const service = WalletConnectService.getInstance();
  const { refusals } = service.requests;
  const session = service.getSessionOf(request);
  // Once in a row: there may be many more while the dialog is open
  if (refusals.lengthFor(request.topic) !== PATIENCE || !session) return;
  const end = () =>
    service.disconnectSession(session).catch((error) => showDialog('Error', errorMessage(error)));
  showDialog(
    'Disconnect Session',
    `${session.peerMetadata.name} goes on sending requests. Do you want to disconnect from it?`,
    [
      { text: 'Cancel', style: 'cancel', onPress: () => refusals.end() },
      { text: 'Disconnect', style: 'destructive', onPress: () => void end() },
    ],
  );
}
