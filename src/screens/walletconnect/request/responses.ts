import Toast from 'react-native-toast-message';

import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { offerToDisconnect } from './offerToDisconnect';

const pendingRequests = () => WalletConnectService.getInstance().requests;

/** Rejects if the dApp no longer waits for the signatures. */
export async function sendSignatures(request: WalletConnectRequestEvent, signed: SignedEntries) {
  const isDelivered = await pendingRequests().approve(request, signed);
  const queueSize = pendingRequests().unansweredCount;
  const next = queueSize > 0 ? 'Processing next request...' : 'You can now return to the dApp.';
  Toast.show({
    type: 'walletConnectSuccess',
    text1: isDelivered ? 'Transaction Signed Successfully' : 'Signed, and on Its Way',
    text2: isDelivered
      ? `Your transaction has been signed and sent back to the dApp. ${next}`
      : 'Your signature reaches the dApp when the connection is back. It cannot be taken back.',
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

/** Explains why the screen of a request has closed without an action of the user. */
export function showRequestClosed() {
  Toast.show({
    type: 'info',
    text1: 'Request Closed',
    text2: 'It has expired, or its dApp is no longer connected.',
  });
}
