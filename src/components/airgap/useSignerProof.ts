import type { Transaction } from 'algosdk';
import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import type { NetworkId } from '@/services/network/networks';
import { checkProof } from '@/services/signer/proofs/checkProof';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { explainFailure } from '@/services/transactions/explainFailure';
import { TransactionService } from '@/services/transactions/TransactionService';
import { yieldToEventLoop } from '@/utils/async/processInChunks';
import { toError } from '@/utils/errors/errorCauses';

type Step =
  | { phase: 'building' | 'scanning_response' | 'verifying' | 'success' }
  | { phase: 'displaying_qr'; code: string }
  | { phase: 'error'; error: string };

type Challenge = { txn: Transaction; request: RemoteSignerRequest } | { error: string };

/** Lets the signer phone sign a payment that is never submitted, and verifies the signature. */
export function useSignerProof(address: string, networkId: NetworkId) {
  const [attempt, setAttempt] = useState(0);
  const challengeKey = `${address} ${networkId} ${attempt}`;
  const { data: challenge } = useDebouncedQuery(challengeKey, () =>
    createChallenge(address, networkId),
  );
  // A step is only valid for its challenge: a success must not stay when the address changes
  const [progress, setProgress] = useState<{ challenge?: Challenge; step?: Step }>({});
  const goTo = (step?: Step) => setProgress({ challenge, step });
  const fail = (error: string) => goTo({ phase: 'error', error });

  return {
    step: (progress.challenge === challenge && progress.step) || firstStep(challenge),
    scan: () => goTo({ phase: 'scanning_response' }),
    showCode: () => goTo(undefined),
    tryAgain: () => setAttempt(attempt + 1),
    fail,
    async verify(text: string) {
      if (!challenge || 'error' in challenge) return;
      goTo({ phase: 'verifying' });
      await yieldToEventLoop();
      try {
        checkProof(text, challenge.txn, challenge.request);
        goTo({ phase: 'success' });
      } catch (error) {
        fail(toError(error).message || 'Failed to verify signature');
      }
    },
  };
}

function firstStep(challenge?: Challenge): Step {
  if (!challenge) return { phase: 'building' };
  if ('error' in challenge) return { phase: 'error', error: challenge.error };
  return { phase: 'displaying_qr', code: RemoteSignerService.encodePayload(challenge.request) };
}

async function createChallenge(signerAddress: string, networkId: NetworkId): Promise<Challenge> {
  try {
    const input = { signerAddress, networkId };
    const { txn } = await TransactionService.buildVerificationTransaction(input);
    return { txn, request: await RemoteSignerService.createSingleTxnRequest(txn, signerAddress) };
  } catch (error) {
    return { error: explainFailure(toError(error)) || 'Failed to build verification transaction' };
  }
}
