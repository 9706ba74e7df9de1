import type { SignedTransaction, Transaction } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { type asProbe, simulateGroup } from '@/services/network/node/contractQuestions';
import { explainRefusal } from '@/services/transactions/refusals';
import { SwapServiceError } from '@/services/swap/types';
import { toError } from '@/utils/errors/errorCauses';

/** A node's refusal in words for whoever swaps. */
export const rewordRefusal = (reason: string) =>
  /logic eval error|rejected by/.test(reason)
    ? 'The exchange refused it. The price may have moved beyond your slippage tolerance, or your balance is too low.'
    : reason;

const refusal = (reason: string) => new SwapServiceError(explainRefusal(rewordRefusal(reason)));

/** What the node expects of the group, and why it would fail. Without an answer there is no telling. */
export async function runGroup(
  group: readonly (Transaction | SignedTransaction)[],
  network: NetworkService,
  options?: typeof asProbe,
) {
  const outcome = await simulateGroup(group, network.getAlgodClient(), options).catch((error) => {
    // One that can't even be tried has expired, say, or isn't one group
    throw statusOf(error) === 400 ? refusal(toError(error).message) : error;
  });
  if (!outcome) throw new SwapServiceError('The network gave no answer. Nothing was sent.');
  const { txnResults, failedAt, failureMessage } = outcome;
  const failure = failureMessage ? refusal(failureMessage) : undefined;
  return { txnResults: txnResults.map(({ txnResult }) => txnResult), failedAt, failure };
}
