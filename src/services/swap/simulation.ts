import type { SignedTransaction, Transaction } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { permissiveOptions, simulateGroup } from '@/services/network/node/contractSimulation';
import { RateLimit } from '@/services/network/node/rateLimit';
import { explainRefusal, readPayer } from '@/services/transactions/refusals';
import { isLeaseTaken } from '@/services/transactions/send/lease';
import { toError } from '@/utils/errors/errorCauses';
import { SwapServiceError } from './types';

/** A node's refusal in words for whoever swaps. */
export const explainSwapRefusal: typeof explainRefusal = (reason, payer) =>
  /logic eval error|rejected by|underflow on subtracting/.test(reason)
    ? 'The price may have moved beyond your slippage tolerance, or your balance is too low for it. Look at the new price and try again. Nothing was sent.'
    : explainRefusal(reason, payer);

export type Simulate = ReturnType<typeof simulationsOn>;

/**
 * Tries groups out on a node, never more at once than it takes. What happens there forbids a swap and never permits
 * one: a contract can see that it is tried.
 */
export function simulationsOn(network: NetworkService, address: string) {
  const pace = new RateLimit();
  const refusal = async (reason: string) =>
    new SwapServiceError(explainSwapRefusal(reason, await readPayer(network, address, reason)));
  return async (group: readonly (Transaction | SignedTransaction)[], isProbe = false) => {
    const outcome = await pace
      .run(() => simulateGroup(group, network.getAlgodClient(), isProbe ? permissiveOptions : {}))
      .catch(async (error) => {
        // One that can't even be tried has expired, say, or isn't one group
        throw statusOf(error) === 400 ? await refusal(toError(error).message) : error;
      });
    if (!outcome) throw new SwapServiceError('The network gave no answer. Nothing was sent.');
    const { txnResults, failedAt, failureMessage } = outcome;
    return {
      results: txnResults.map(({ txnResult }) => txnResult),
      failure: failureMessage ? await refusal(failureMessage) : undefined,
      /** An equal swap was made by somebody who has the same keys, and is no fault of the group. */
      isSecond: isLeaseTaken(failureMessage ?? ''),
      /** For want of coins for fees. */
      isPoor: /overspend|balance \d+ below min/.test(failureMessage ?? ''),
      /** The place of the member that failed. */
      failedAt: failureMessage ? Number(failedAt?.[0]) : undefined,
    };
  };
}
