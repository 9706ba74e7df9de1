import type { SignedTransaction, Transaction } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkService } from '@/services/network/NetworkService';
import { permissiveOptions, simulateGroup } from '@/services/network/node/contractSimulation';
import { RateLimit } from '@/services/network/node/rateLimit';
import {
  explainRefusal,
  isLeaseTaken,
  type Payer,
  readPayer,
} from '@/services/transactions/refusals';
import { toError } from '@/utils/errors/errorCauses';
import { withToleranceHint } from './slippage';
import { type SwapQuote, SwapServiceError } from './types';

/**
 * Explains why a node has refused a swap that succeeded in the simulation. An overspend is then the guard for coins: it
 * has failed because too few have arrived.
 */
export const explainSwapRefusal = (reason: string, payer?: Payer, quote?: SwapQuote): string =>
  /logic eval error|rejected by|underflow on subtracting|overspend/.test(reason)
    ? `${withToleranceHint(MAY_HAVE_MOVED, quote)}. Nothing was sent.`
    : explainRefusal(reason, payer);

const MAY_HAVE_MOVED =
  'The price may have moved beyond your slippage tolerance, or your balance is too low for it. Look at the new price and try again';

export type Simulate = ReturnType<typeof createSimulator>;

/**
 * Returns a function that simulates groups on a node, within the node's rate limit. A failed simulation is a reason to
 * refuse a swap, but a successful one doesn't prove that it is safe: a contract can detect that it is only simulated.
 */
export function createSimulator(network: NetworkService, address: string) {
  const rateLimit = new RateLimit();
  const missingCoins = new RegExp(
    `overspend \\(account ${address}|account ${address} balance \\d+ below min`,
  );
  const toSwapError = async (reason: string) => {
    const explain = missingCoins.test(reason) ? explainRefusal : explainSwapRefusal;
    return new SwapServiceError(explain(reason, await readPayer(network, address, reason)));
  };
  return async (group: readonly (Transaction | SignedTransaction)[], isProbe = false) => {
    const outcome = await rateLimit
      .run(() => simulateGroup(group, network.getAlgodClient(), isProbe ? permissiveOptions : {}))
      .catch(async (error) => {
        // The node refuses to simulate it, for example because it has expired or isn't a valid group
        throw statusOf(error) === 400 ? await toSwapError(toError(error).message) : error;
      });
    if (!outcome) throw new SwapServiceError('The network gave no answer. Nothing was sent.');
    const { txnResults, failedAt, failureMessage } = outcome;
    return {
      results: txnResults.map(({ txnResult }) => txnResult),
      failure: failureMessage ? await toSwapError(failureMessage) : undefined,
      /** The lease is taken by an equal swap. */
      hasEqualSwap: isLeaseTaken(failureMessage ?? ''),
      /** The account itself has too few coins. */
      lacksCoins: missingCoins.test(failureMessage ?? ''),
      /** The index of the failed transaction. */
      failedAt: failureMessage ? Number(failedAt?.[0]) : undefined,
    };
  };
}
