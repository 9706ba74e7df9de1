import Toast from 'react-native-toast-message';

import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { WalletConnectService } from '@/services/walletconnect/WalletConnectService';
import { forgetRefusals, noteRefusal } from './refusals';

const desk = () => WalletConnectService.getInstance().requests;

/** Fails when the dApp can't be reached; the request then stays on screen. */
export async function sendSignatures(request: WalletConnectRequestEvent, signed: SignedEntries) {
  await desk().approve(request, signed);
  forgetRefusals();
  const queueSize = desk().unansweredCount;
  const next = queueSize > 0 ? 'Processing next request...' : 'You can now return to the dApp.';
  Toast.show({
    type: 'walletConnectSuccess',
    text1: 'Transaction Signed Successfully',
    text2: `Your transaction has been signed and sent back to the dApp. ${next}`,
    visibilityTime: 5000,
    props: { queueSize },
  });
}

export async function declineRequest(request: WalletConnectRequestEvent) {
  if (!(await desk().reject(request))) return;
  noteRefusal(request);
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
  Toast.show({
    type: 'info',
    text1: 'Request Closed',
    text2: 'It has expired, or its dApp is no longer connected.',
  });
}
