import type { Transaction } from 'algosdk';

import type { Signer } from '@/services/secure/signers';
import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';
import { readResponse } from '@/services/signer/readResponse';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import { untilAborted } from '@/utils/async/untilAborted';

interface Order {
  transactions: readonly Transaction[];
  address: string;
  signer: Signer;
  description?: string;
}

/** What is shown to the phone that holds the key, until it is answered. */
export interface Question {
  request: RemoteSignerRequest;
  answer: (response: RemoteSignerResponse) => Promise<void>;
}

/** Has transactions signed by the phone that holds the key. `show` gets the question as soon as there is one. */
export async function askSigner(
  { transactions, address, signer, description }: Order,
  signal: AbortSignal,
  show: (question: Question) => void,
): Promise<Uint8Array[]> {
  const { authAddress } = signer;
  const ofAccount = <T>(value: T) =>
    transactions.map(({ sender }) => (sender.toString() === address ? value : undefined));
  const request = await RemoteSignerService.createSigningRequest(
    transactions,
    ofAccount(authAddress ?? address),
    { authAddresses: ofAccount(authAddress), description },
  );
  return new Promise((resolve, reject) => {
    void untilAborted(signal).then(() => reject(new SigningCancelledError()));
    show({
      request,
      answer: (response) => readResponse(response, request).then(resolve, reject),
    });
  });
}
