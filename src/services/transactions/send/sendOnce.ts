import { LedgerUserRejectedError } from '@/services/model/errors';
import { NetworkService } from '@/services/network/NetworkService';
import { assertNotCancelled, SigningCancelledError } from '@/services/transactions/cancellation';
import { buildOnce, forgetBuilt } from '@/services/transactions/create/buildOnce';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { type SigningOptions, signTransactions } from '@/services/transactions/sign/signing';
import type { SigningResult } from '@/services/transactions/types';
import { findCause } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { withLease } from './prepare/lease';
import { submitOnce } from './submitOnce';
import { isSent, type SendOutcome } from './tell/outcome';
import { describeOutcome } from './tell/outcomeTexts';

/**
 * Builds, signs and submits. Rejects only if nothing was submitted: with a `LedgerUserRejectedError` if the user
 * rejected it on the Ledger, with a `SigningCancelledError` if the request was cancelled.
 */
export async function sendOnce(
  request: SendRequest,
  signing: SigningOptions,
): Promise<SendOutcome> {
  const { failure } = request;
  const { address, callbacks } = signing;
  // The user may switch to another network before the request is finished
  const networkId = NetworkService.getInstance(request.networkId).getCurrentNetworkId();
  const send = () =>
    submitOnce({ ...request, address, callbacks }, async (lease) => {
      assertNotCancelled(callbacks);
      const transactions = withLease(await buildOnce(request), lease);
      const signed = await signTransactions(transactions, { ...signing, networkId });
      forgetBuilt(request);
      return signed;
    });
  return (failure ? withErrorContext(failure, send) : send()).catch((error) => {
    const cancellation =
      findCause(error, LedgerUserRejectedError) ?? findCause(error, SigningCancelledError);
    throw cancellation ?? error;
  });
}

/** `success` is only true if it was sent now, so a screen that only reads `success` never reports an old payment. */
export function toSigningResult(outcome: SendOutcome): SigningResult {
  return isSent(outcome)
    ? { success: true, transactionId: outcome.transactionId, outcome }
    : { success: false, error: new Error(describeOutcome(outcome).message), outcome };
}
