import { findCause } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { LedgerUserRejectedError } from '@/services/model/errors';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { assertNotCancelled, SigningCancelledError } from '@/services/transactions/cancellation';
import {
  type BuildRequest,
  buildOnce,
  forgetBuilt,
} from '@/services/transactions/create/buildOnce';
import { type SigningOptions, signTransactions } from '@/services/transactions/sign/signing';
import type { BuiltTransaction, SigningResult } from '@/services/transactions/types';
import { type Submission, submitOnce } from './submitOnce';
import { leaseFor, withLease } from './lease';
import { describeOutcome, type SendOutcome } from './outcome';

/** How a request's transactions are built and submitted. The same for every kind of signer. */
export interface SendRequest<T extends BuiltTransaction = BuiltTransaction>
  extends BuildRequest<T>, Omit<Submission, 'address' | 'callbacks'> {
  networkId?: NetworkId;
  /** Context for error messages, for example "Rekey transaction failed". */
  failure?: string;
}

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
    submitOnce({ ...request, address, callbacks }, async () => {
      assertNotCancelled(callbacks);
      const transactions = withLease(await buildOnce(request), await leaseFor(request));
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
  return outcome.status === 'sent'
    ? { success: true, transactionId: outcome.transactionId, outcome }
    : { success: false, error: new Error(describeOutcome(outcome).message), outcome };
}
