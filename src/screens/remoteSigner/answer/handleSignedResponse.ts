import { explainRefusal, WrongResponseError } from '@/services/signer/protocol';
import { readResponse } from '@/services/signer/readResponse';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';

export interface Verdict {
  /** A code that is "ignored" leaves the request waiting for the right one. */
  ending: 'signed' | 'refused' | 'ignored';
  title: string;
  message: string;
}

const invalid = (message: string): Verdict => ({
  ending: 'ignored',
  title: 'Invalid QR Code',
  message,
});

/** Completes the waiting request with a scanned text, if that holds what was asked for and nothing else. */
export async function handleSignedResponse(text: string, requestId: string): Promise<Verdict> {
  const store = useRemoteSignerStore.getState();
  try {
    const response = RemoteSignerService.decodePayload(text);
    if (!RemoteSignerService.isResponse(response))
      return invalid('This QR code is not a signed transaction response.');
    const pending = store.pendingSignatureRequests.get(requestId);
    if (!pending || response.id !== requestId) throw new WrongResponseError();
    if (!response.ok) {
      store.cancelPendingSignatureRequest(requestId);
      const message = explainRefusal(response, 'Signing was rejected or failed');
      return { ending: 'refused', title: 'Signing Failed', message };
    }
    await readResponse(response, pending.request);
    store.completePendingSignatureRequest(requestId, response);
    return {
      ending: 'signed',
      title: 'Transaction Signed',
      message: 'The transaction has been signed successfully and will be submitted to the network.',
    };
  } catch (error) {
    if (error instanceof WrongResponseError) {
      return {
        ending: 'ignored',
        title: 'Wrong Response',
        message:
          'This signed response does not match the pending request. Please scan the correct QR code from your signer device.',
      };
    }
    console.error('Failed to process QR data:', error);
    return invalid(
      'Could not read the QR code. Make sure you are scanning the signed response from your signer device.',
    );
  }
}
