import { bytesToBase64, decodeSignedTransaction } from 'algosdk';

import { assertNotCancelled } from '@/services/transactions/cancellation';
import type { SigningCallbacks } from '@/services/transactions/types';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { awaitOutcome } from './awaitOutcome';
import { findObstacle } from './findObstacle';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import { isSent, type SendOutcome } from './outcome';
import { excludeEachOther } from './signedTransactions';
import { submitEntry } from './submitEntry';
import { tellEarlierOutcome } from './tellOutcome';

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
  sign: () => Promise<Uint8Array[]>,
): Promise<SendOutcome> {
  const obstacle = await findObstacle(submission);
  if (obstacle) return obstacle;
  const signed = await sign();
  const [first] = signed;
  if (!first) throw new Error('No transaction to send');
  const transactionId = decodeSignedTransaction(first).txn.txID();
  const { key, content, address, summary, parties, counted, callbacks } = submission;
  await callbacks?.onTransactionId?.(transactionId);
  assertNotCancelled(callbacks);
  callbacks?.onNetworkSubmit?.(); // from here on it can't be cancelled
  const entry: JournalEntry = {
    ...{ key, content, address, summary, parties, counted, transactionId },
    signed: signed.map(bytesToBase64),
    sentAt: Date.now(),
    status: 'unknown',
    isStateChange: !!submission.isInEffect,
  };
  const other = await journal.add(entry, submission, (earlier) => excludeEachOther(earlier, entry));
  if (other) return tellEarlierOutcome(other);
  const outcome = await awaitOutcome(entry, submitEntry(entry, submission), callbacks?.signal);
  if (isSent(outcome)) callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
}
