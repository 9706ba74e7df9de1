import { assertNotCancelled } from '@/services/transactions/cancellation';
import type { SendRequest } from '@/services/transactions/sendRequest';
import type { SigningCallbacks } from '@/services/transactions/types';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { journal } from './journal/journal';
import type { JournalEntry } from './journal/journalEntry';
import { networkOf, readSigned } from './journal/signedTransactions';
import { readLastRound } from './lookUp/readStatus';
import { findObstacleTo } from './prepare/earlier';
import type { Lease } from './prepare/lease';
import { prepareRequest } from './prepare/prepareRequest';
import { submitEntry } from './submitEntry';
import { isSent, type SendOutcome } from './tell/outcome';
import { tellEarlier, tellOutcome } from './tell/tellOutcome';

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
    ...signed,
    key: identity.key,
    content: identity.content,
    address,
    summary,
    parties,
    counted,
    isStateChange: !!isInEffect,
    sentAt: Date.now(),
    status: 'unknown',
  };
  const earlier = await journal.add(entry, findObstacleTo(entry, identity));
  if (earlier) return tellEarlier(earlier, entry, unlessSlow(readLastRound(networkOf(entry))));
  const outcome = await tellOutcome(entry, submitEntry(entry, submission), callbacks?.signal);
  if (isSent(outcome)) callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
}
