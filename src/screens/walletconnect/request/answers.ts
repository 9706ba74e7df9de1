/*
 * Passes the user's answer to a request on to the service's request queue, and tells the user
 * about it in a toast. The functions that answer first wait for the queue and then read its count,
 * to say whether another request follows. A refusal also goes through offerToDisconnect, which may
 * ask whether to end the session.
 */
import Toast from 'react-native-toast-message';

import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { offerToDisconnect } from './offerToDisconnect';

/**
 * Looked up on each call, so importing this module does not create the service.
 */
const desk = () => WalletConnectService.getInstance().requests;

/** Fails when the dApp no longer waits for them. */
export async function sendSignatures(request: WalletConnectRequestEvent, signed: SignedEntries) {
  const hasArrived = await desk().approve(request, signed);
  // Read after the await, so that the text fits the queue at the time the toast appears and not
  // when the sending began.
  const queueSize = desk().unansweredCount;
  const next = queueSize > 0 ? 'Processing next request...' : 'You can now return to the dApp.';
  Toast.show({
    type: 'walletConnectSuccess',
    text1: hasArrived ? 'Transaction Signed Successfully' : 'Signed, and on Its Way',
    text2: hasArrived
      ? `Your transaction has been signed and sent back to the dApp. ${next}`
      : 'Your signature reaches the dApp when the connection is back. It cannot be taken back.',
    visibilityTime: 5000,
    props: { queueSize },
  });
}

/** Tells whether the dApp has heard of it by now. */
export function refuseRequest(request: WalletConnectRequestEvent, message?: string) {
  // Started but not awaited yet, so the offer to disconnect need not wait for the delivery. The
  // caller gets the same promise and can await the outcome.
  const sending = desk().reject(request, message);
  offerToDisconnect(request);
  return sending;
}

export async function declineRequest(request: WalletConnectRequestEvent) {
  // Shows no toast if the dApp has not heard of the refusal, because the text below sends the user
  // back to it.
  if (!(await refuseRequest(request))) return;
  const queueSize = desk().unansweredCount;
  const next = queueSize > 0 ? 'Processing next request...' : 'You can return to the dApp.';
  Toast.show({
    type: 'walletConnectRejected',
    text1: 'Transaction Request Rejected',
    text2: `You declined to sign this transaction. ${next}`,
    visibilityTime: 4000,
    props: { queueSize },
  });
}

/** Why a request's screen has closed by itself. */
export function tellOfWithdrawal() {
  // Only informs the user. No answer goes to the dApp from here.
  Toast.show({
    type: 'info',
    text1: 'Request Closed',
    text2: 'It has expired, or its dApp is no longer connected.',
  });
}
