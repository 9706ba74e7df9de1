import { bytesToBase64, type Transaction } from 'algosdk';

import { toError } from '@/utils/errors/errorCauses';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import type { RemoteSignerFlow, SigningFlow } from '@/services/authorisation/deviceFlows';
import { sendOnce, toSigningResult } from '@/services/transactions/send/sending';
import type { SigningResult } from '@/services/transactions/types';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { readResponse } from '@/services/signer/readResponse';
import { describeRequest, findBatch, findPayment } from './remoteTasks';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';

interface Question {
  request: RemoteSignerRequest;
  resolve: (signed: Uint8Array[]) => void;
  reject: (error: Error) => void;
}

/**
 * Has a request signed by the phone that holds the key: shows it as a code, and takes the code of the answer.
 * What an application wants back signed is handed back; only the wallet's own payments are submitted.
 */
export function remoteSignerFlow(flow: SigningFlow): RemoteSignerFlow {
  let question: Question | undefined;
  let outcome: Promise<void> | undefined;

  function ask(transactions: readonly Transaction[], onAsked: () => void): Promise<Uint8Array[]> {
    return new Promise((resolve, reject) => {
      createRequest(flow, transactions).then((request) => {
        if (!flow.isCurrent()) return reject(new SigningCancelledError());
        question = { request, resolve, reject };
        flow.update({ remoteSignerRequest: request });
        onAsked();
      }, reject);
    });
  }

  function fail(failure: unknown, result: SigningResult | null = null): void {
    const error = toError(failure);
    flow.update({
      state: 'error',
      remoteSignerStatus: 'error',
      remoteSignerError: error.message,
      error,
      result,
    });
  }

  return {
    start() {
      flow.update({ state: 'signing', remoteSignerStatus: 'displaying_request' });
      return new Promise((onAsked) => {
        outcome = carryOut(flow, (transactions) => ask(transactions, onAsked))
          .then((result) => {
            if (result.error) fail(result.error, result);
            else flow.update({ state: 'completed', remoteSignerStatus: 'idle', result });
          }, fail)
          .finally(onAsked);
      });
    },

    startScan: () => flow.update({ remoteSignerStatus: 'waiting_signature' }),
    showRequest: () => flow.update({ remoteSignerStatus: 'displaying_request' }),

    async processResponse(response) {
      const asked = question;
      if (!asked) return;
      question = undefined;
      flow.update({ remoteSignerStatus: 'processing_response' });
      try {
        asked.resolve(await readResponse(response, asked.request));
      } catch (error) {
        asked.reject(toError(error));
      }
      await outcome;
    },

    stop: () => question?.reject(new SigningCancelledError()),
  };
}

type Sign = (transactions: readonly Transaction[]) => Promise<Uint8Array[]>;

async function carryOut(flow: SigningFlow, sign: Sign): Promise<SigningResult> {
  const { request, networkId } = flow;
  const batch = findBatch(request);
  if (batch) {
    const signed = batch.toSign.length > 0 ? await sign(batch.toSign) : [];
    return { success: true, signedTransactions: batch.fill(signed.map(bytesToBase64)) };
  }

  const payment = findPayment(request, networkId);
  let signedTransactions: string[] | undefined;
  const outcome = await sendOnce({
    ...payment,
    address: request.account.address,
    async sign(transactions) {
      const signed = await sign(transactions);
      signedTransactions = signed.map(bytesToBase64);
      return signed;
    },
    networkId,
    callbacks: {
      isCurrent: flow.isCurrent,
      onNetworkSubmit: flow.submitting,
      whenLeft: flow.whenLeft,
    },
    attempts: 1,
  });
  return { ...toSigningResult(outcome), signedTransactions };
}

/** Which key signs is asked of the network that the transactions are for. */
async function createRequest(
  { request, networkId }: SigningFlow,
  transactions: readonly Transaction[],
): Promise<RemoteSignerRequest> {
  const { address } = request.account;
  const { signingAddress, authAddress } = await SecureKeyManager.getSigningInfo(address, networkId);
  const ofAccount = <T>(value: T) =>
    transactions.map(({ sender }) => (sender.toString() === address ? value : undefined));
  return RemoteSignerService.createSigningRequest(transactions, ofAccount(signingAddress), {
    authAddresses: ofAccount(authAddress),
    description: describeRequest(request),
  });
}
