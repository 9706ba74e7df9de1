import { explainRefusal, WrongResponseError } from '@/services/signer/protocol';
import { readResponse } from '@/services/signer/readResponse';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';

export interface ResponseResult {
  /** After a code that was "ignored", the request is still pending. */
  status: 'signed' | 'refused' | 'ignored';
  title: string;
  message: string;
}

const invalid = (message: string): ResponseResult => ({
  status: 'ignored',
  title: 'Invalid QR Code',
  message,
});

/** Completes the pending request if the scanned text contains exactly the requested signed transactions. */
export async function handleSignedResponse(
  text: string,
  requestId: string,
): Promise<ResponseResult> {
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
      return { status: 'refused', title: 'Signing Failed', message };
    }
    await readResponse(response, pending.request);
    store.completePendingSignatureRequest(requestId, response);
    return {
      status: 'signed',
      title: 'Transaction Signed',
      message: 'The transaction has been signed successfully and will be submitted to the network.',
    };
  } catch (error) {
    if (error instanceof WrongResponseError) {
      return {
        status: 'ignored',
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
