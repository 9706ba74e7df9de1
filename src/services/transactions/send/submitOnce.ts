import { bytesToBase64, decodeSignedTransaction } from 'algosdk';

import { assertNotCancelled, SigningCancelledError } from '@/services/transactions/cancellation';
import { readPayer } from '@/services/transactions/refusals';
import type { SigningCallbacks } from '@/services/transactions/types';
import type { ConfirmationStatus } from './confirmationStatus';
import { journal, type JournalEntry } from './journal';
import { isLeaseTaken } from './lease';
import { findEqualTransaction, type EqualTransaction } from './findEqualTransaction';
import { type SendOutcome, wasSent } from './outcome';
import { joinInFlight, type OnSubmit, unknownOutcome } from './inFlight';
import {
  awaitConfirmation,
  EXPIRED,
  lookUpStatus,
  type SubmitOptions,
  submitWithRetries,
  type SubmitResult,
} from './submitWithRetries';
import { reloadBalancesSoon } from './transactionHooks';

export interface Submission
  extends SubmitOptions, Pick<JournalEntry, 'key' | 'address' | 'summary'> {
  callbacks?: SigningCallbacks;
  /** Whose balances change, besides the sender's. */
  parties?: string[];
  /** Called once for each transaction that was sent, even if the caller no longer waits for the outcome. */
  onSent?: (transactionId: string) => Promise<void>;
}

/**
 * Submits the transactions that `sign` returns. Everything that the wallet sends to a chain is submitted here.
 *
 * A repeated request doesn't pay twice: as long as the journal holds it back, the earlier transaction is finished
 * instead, and `sign` isn't called.
 *
 * Rejects only if nothing was submitted. After that, the result is always a `SendOutcome`.
 */
export function submitOnce(
  submission: Submission,
  sign: () => Promise<Uint8Array[]>,
): Promise<SendOutcome> {
  return joinInFlight(submission, async (onSubmit) => {
    const earlier = await findUnsettled(submission);
    if (earlier && earlier.status !== 'expired') return finish(earlier, submission, onSubmit);
    if (earlier) await journal.remove(earlier.entry.transactionId);
    return submitNew(submission, await sign(), onSubmit);
  });
}

/** Finishes the request's earlier transaction, if there is one: submits it again if needed, but creates no new one. */
export const finishEarlier = (submission: Submission): Promise<SendOutcome | undefined> =>
  joinInFlight(submission, async (onSubmit) => {
    const earlier = await findUnsettled(submission);
    return earlier && finish(earlier, submission, onSubmit);
  });

/** Reads the outcome of the request's earlier transaction, if there is one, and submits nothing. */
export const lookUpEarlier = (submission: Submission): Promise<SendOutcome | undefined> =>
  joinInFlight(submission, async (onSubmit) => {
    const earlier = await findUnsettled(submission);
    if (!earlier) return undefined;
    const { entry, status } = earlier;
    if (status === undefined || status === 'notFound') return unknownOutcome(entry);
    return finish(earlier, submission, onSubmit);
  });

interface EarlierSubmission {
  entry: JournalEntry;
  /** Undefined if it could not be read. */
  status?: ConfirmationStatus;
}

async function findUnsettled({
  network,
  ...request
}: Submission): Promise<EarlierSubmission | undefined> {
  const entry = await journal.findUnsettled(request);
  if (!entry) return undefined;
  const isConfirmed = entry.state === 'confirmed';
  return { entry, status: isConfirmed ? 'confirmed' : await lookUpStatus(entry, network) };
}

async function finish(
  { entry, status }: EarlierSubmission,
  submission: Submission,
  onSubmit: OnSubmit,
): Promise<SendOutcome> {
  const { callbacks } = submission;
  let result: SubmitResult;
  if (status === 'confirmed') result = status;
  else if (status === 'expired') result = EXPIRED;
  else {
    assertNotCancelled(callbacks);
    callbacks?.onNetworkSubmit?.();
    onSubmit({ entry, isEarlier: true });
    const complete = status === 'pending' ? awaitConfirmation : submitWithRetries;
    result = await complete(entry, submission, true);
  }
  const outcome = await settle(entry, result, submission);
  // "sentEarlier" even if it only reached the network now: it is the transaction of the earlier request
  return wasSent(outcome) ? { ...outcome, status: 'sentEarlier', sentAt: entry.sentAt } : outcome;
}

async function submitNew(
  submission: Submission,
  signed: Uint8Array[],
  onSubmit: OnSubmit,
): Promise<SendOutcome> {
  const { key, address, summary, callbacks } = submission;
  const members = signed.map((bytes) => decodeSignedTransaction(bytes).txn);
  const [first] = members;
  if (!first) throw new Error('No transaction to send');
  const transactionId = first.txID();
  // The chain accepts identical bytes only once, so this must not be reported as a second payment
  const identical = await journal.findById(transactionId);
  if (identical) {
    const status = await lookUpStatus(identical, submission.network);
    return finish({ entry: identical, status }, submission, onSubmit);
  }

  await callbacks?.onTransactionId?.(transactionId);
  const entry: JournalEntry = {
    key,
    address,
    summary,
    transactionId,
    signed: signed.map(bytesToBase64),
    sentAt: Date.now(),
    state: 'submitted',
    turn: await journal.nextTurn(submission),
    // If the caller doesn't wait for the confirmation, an equal request made after this outcome was seen is a new one
    ...(submission.awaitsConfirmation === false && { isRepeated: true }),
  };
  await journal.add(entry);
  if (callbacks?.signal?.aborted) {
    await journal.remove(transactionId);
    throw new SigningCancelledError();
  }
  callbacks?.onNetworkSubmit?.(); // from here on it can't be cancelled
  onSubmit({ entry, isEarlier: false });
  let result = await submitWithRetries(entry, submission, false);
  const withLease = members.find(({ lease }) => lease);
  if (withLease && typeof result === 'object' && isLeaseTaken(result.refusal)) {
    // Phones repeat an HTTP request if its connection broke, so the lease may be taken by this very transaction
    const status = await lookUpStatus(entry, submission.network);
    if (status === 'confirmed') result = status;
    else if (status === 'pending') result = await awaitConfirmation(entry, submission, true);
    else if (!status) result = 'unknown';
    else {
      const equal = await findEqualTransaction(withLease, submission.network);
      if (equal) return reportEqualTransaction(entry, equal);
    }
  }
  const outcome = await settle(entry, result, submission);
  if (outcome.status === 'sent') callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
}

/**
 * The network already has an equal transaction, sent by another phone with the same keys, or by this one if a node
 * reported a refusal but kept the transaction. The journal continues with that one.
 */
async function reportEqualTransaction(
  entry: JournalEntry,
  { signed, ...known }: EqualTransaction,
): Promise<SendOutcome> {
  const equal: JournalEntry = {
    ...entry,
    transactionId: known.transactionId,
    sentAt: known.sentAt,
    signed: signed ? [bytesToBase64(signed)] : entry.signed,
    state: known.isConfirmed ? 'confirmed' : 'taken',
  };
  await journal.add(equal, entry.transactionId);
  return { ...known, ...(entry.summary && { summary: entry.summary }), status: 'sentEarlier' };
}

async function settle(
  entry: JournalEntry,
  result: SubmitResult,
  submission: Submission,
): Promise<SendOutcome> {
  const { transactionId, summary, address } = entry;
  const known = { transactionId, ...(summary && { summary }) };
  if (result === 'unknown') return unknownOutcome(entry);
  if (typeof result === 'object') {
    await journal.remove(transactionId);
    const payer = await readPayer(submission.network, address, result.refusal);
    return { ...known, status: 'refused', reason: result.refusal, payer };
  }
  await journal.advance(transactionId, result);
  if (entry.state === 'submitted')
    await submission
      .onSent?.(transactionId)
      .catch((error) => console.warn('[TransactionService] Failed after sending:', error));
  reloadBalancesSoon(address, ...(submission.parties ?? []));
  return { ...known, status: 'sent', isConfirmed: result === 'confirmed' };
}
