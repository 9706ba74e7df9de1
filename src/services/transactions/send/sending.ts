import { findCause } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { LedgerUserRejectedError } from '@/services/model/errors';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { assertCurrent, SigningCancelledError } from '@/services/transactions/cancellation';
import { type Building, buildOnce, forgetBuilt } from '@/services/transactions/create/buildOnce';
import { type Signing, signTransactions } from '@/services/transactions/sign/signing';
import type { BuiltTransaction, SigningResult } from '@/services/transactions/types';
import { type Submitting, submitOnce } from './submitOnce';
import { leaseFor, withLease } from './lease';
import { describeOutcome, type SendOutcome } from './outcome';

/** What the wallet makes and puts on a chain for one request, whoever signs it. */
export interface Sending<T extends BuiltTransaction = BuiltTransaction>
  extends Building<T>, Pick<Submitting, 'parties' | 'onSent' | 'attempts'> {
  networkId?: NetworkId;
  /** What a failure is called. */
  failure?: string;
}

/**
 * Builds, signs and submits. Fails only when nothing was submitted: with a `LedgerUserRejectedError` when the
 * user refused, with a `SigningCancelledError` when the request was withdrawn.
 */
export async function sendOnce(sending: Sending, signing: Signing): Promise<SendOutcome> {
  const { key, failure } = sending;
  const { address, callbacks } = signing;
  const network = NetworkService.getInstance(sending.networkId).pinned();
  const networkId = network.getCurrentNetworkId();
  const send = () =>
    submitOnce({ ...sending, address, callbacks, network }, async () => {
      assertCurrent(callbacks);
      const transactions = withLease(await buildOnce(sending), await leaseFor({ key }));
      const signed = await signTransactions(transactions, { ...signing, networkId });
      forgetBuilt(key);
      return signed;
    });
  return (failure ? withErrorContext(failure, send) : send()).catch((error) => {
    const decision =
      findCause(error, LedgerUserRejectedError) ?? findCause(error, SigningCancelledError);
    throw decision ?? error;
  });
}

/** Only what was sent now is a success, so a screen that reads no further never tells of too much. */
export function toSigningResult(outcome: SendOutcome): SigningResult {
  return outcome.status === 'sent'
    ? { success: true, transactionId: outcome.transactionId, outcome }
    : { success: false, error: new Error(describeOutcome(outcome).message), outcome };
}
