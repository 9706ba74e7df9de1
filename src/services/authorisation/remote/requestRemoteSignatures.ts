import type { Transaction } from 'algosdk';

import type { Signer } from '@/services/secure/signers';
import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';
import { readResponse } from '@/services/signer/readResponse';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import { untilAborted } from '@/utils/async/untilAborted';

interface RequestParams {
  transactions: readonly Transaction[];
  address: string;
  signer: Signer;
  description?: string;
}

/** The request that is shown to the signer phone as a QR code, and the function that processes its response. */
export interface PendingRequest {
  request: RemoteSignerRequest;
  respond: (response: RemoteSignerResponse) => Promise<void>;
}

/** Lets the signer phone sign the transactions. `onRequest` is called as soon as the QR code can be shown. */
export async function requestRemoteSignatures(
  { transactions, address, signer, description }: RequestParams,
  signal: AbortSignal,
  onRequest: (request: PendingRequest) => void,
): Promise<Uint8Array[]> {
  const { authAddress } = signer;
  const ifFromAccount = <T>(value: T) =>
    transactions.map(({ sender }) => (sender.toString() === address ? value : undefined));
  const request = await RemoteSignerService.createSigningRequest(
    transactions,
    ifFromAccount(authAddress ?? address),
    { authAddresses: ifFromAccount(authAddress), description },
  );
  return new Promise((resolve, reject) => {
    void untilAborted(signal).then(() => reject(new SigningCancelledError()));
    onRequest({
      request,
      respond: (response) => readResponse(response, request).then(resolve, reject),
    });
  });
}
