import Toast from 'react-native-toast-message';

import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { offerToDisconnect } from './offerToDisconnect';

const pendingRequests = () => WalletConnectService.getInstance().requests;

const notDelivered = {
  onItsWay: {
    text1: 'Signed, and on Its Way',
    text2: 'Your signature reaches the dApp when the connection is back. It cannot be taken back.',
  },
  unclear: {
    text1: 'Signed',
    text2:
      'The dApp has stopped waiting while your signature was being sent. See there whether it has arrived.',
  },
};

/** Rejects if the dApp no longer waits for the signatures. */
export async function sendSignatures(request: WalletConnectRequestEvent, signed: SignedEntries) {
  const delivery = await pendingRequests().approve(request, signed);
  const queueSize = pendingRequests().unansweredCount;
  const next = queueSize > 0 ? 'Processing next request...' : 'You can now return to the dApp.';
  Toast.show({
    type: 'walletConnectSuccess',
    ...(delivery === 'received'
      ? {
          text1: 'Transaction Signed Successfully',
          text2: `Your transaction has been signed and sent back to the dApp. ${next}`,
        }
      : notDelivered[delivery]),
    visibilityTime: 5000,
    props: { queueSize },
  });
}

/** Returns whether the rejection was delivered to the dApp. */
export function rejectRequest(request: WalletConnectRequestEvent, message?: string) {
  const delivery = pendingRequests().reject(request, message);
  offerToDisconnect(request);
  return delivery;
}

/** For a rejection by the user. Also shows a message when it was delivered. */
export async function declineRequest(request: WalletConnectRequestEvent) {
  if (!(await rejectRequest(request))) return;
  const queueSize = pendingRequests().unansweredCount;
  const next = queueSize > 0 ? 'Processing next request...' : 'You can return to the dApp.';
  Toast.show({
    type: 'walletConnectRejected',
    text1: 'Transaction Request Rejected',
    text2: `You declined to sign this transaction. ${next}`,
    visibilityTime: 4000,
    props: { queueSize },
  });
}

/** For a request that has ended without an answer of the user. `isOther`: another one is on the screen. */
export function showRequestClosed(isOther: boolean) {
  Toast.show({
    type: 'info',
    text1: 'Request Closed',
    text2: isOther
      ? 'Another request has expired, or its dApp is no longer connected.'
      : 'It has expired, or its dApp is no longer connected.',
  });
}
