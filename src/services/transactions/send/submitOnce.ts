import { assertNotCancelled } from '@/services/transactions/cancellation';
import type { SendRequest } from '@/services/transactions/sendRequest';
import type { SigningCallbacks } from '@/services/transactions/types';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { awaitOutcome } from './awaitOutcome';
import { outcomeOfEarlier } from './outcomeOf';
import { findObstacleTo } from './earlier';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import type { Lease } from './lease';
import { noteTold } from './noteTold';
import { isSent, type SendOutcome } from './outcome';
import { prepareRequest } from './prepareRequest';
import { readLastRound } from './readStatus';
import { networkOf, readSigned } from './signedTransactions';
import { submitEntry } from './submitEntry';

export interface Submission extends Omit<
  SendRequest,
  'build' | 'networkId' | 'maxCost' | 'failure'
> {
  /** The sender. */
  address: string;
  callbacks?: SigningCallbacks;
}

/**
 * Signs and submits new transactions. Everything that the wallet sends to a chain is submitted here.
 *
 * It never finishes an earlier transaction. If one of them or the state of the account is an obstacle, nothing is signed, and
 * the outcome says so.
 *
 * Rejects only if nothing was submitted. After that, the result is always a `SendOutcome`.
 */
export async function submitOnce(
  submission: Submission,
  sign: (lease: Lease) => Promise<Uint8Array[]>,
): Promise<SendOutcome> {
  const preparation = await prepareRequest(submission);
  if (preparation.obstacle) return preparation.obstacle;
  const { lease, identity } = preparation;
  const signed = readSigned(await sign(lease));
  const { address, summary, parties, counted, isInEffect, callbacks } = submission;
  const { transactionId, lastValid } = signed;
  await callbacks?.onTransactionId?.(transactionId, lastValid);
  assertNotCancelled(callbacks);
  callbacks?.onNetworkSubmit?.(); // from here on it can't be cancelled
  const entry: JournalEntry = {
    ...{ ...signed, key: identity.key, content: identity.content },
    ...{ address, summary, parties, counted, isStateChange: !!isInEffect },
    sentAt: Date.now(),
    status: 'unknown',
  };
  const earlier = await journal.add(entry, findObstacleTo(entry, identity));
  if (earlier) {
    await noteTold(earlier);
    return outcomeOfEarlier(earlier, entry, await unlessSlow(readLastRound(networkOf(entry))));
  }
  const outcome = await awaitOutcome(entry, submitEntry(entry, submission), callbacks?.signal);
  if (isSent(outcome)) callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
}
