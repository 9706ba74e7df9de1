import { bytesToBase64, decodeSignedTransaction } from 'algosdk';

import { assertNotCancelled, SigningCancelledError } from '@/services/transactions/cancellation';
import { readPayer } from '@/services/transactions/refusals';
import type { SigningCallbacks } from '@/services/transactions/types';
import { journal, type JournalEntry, type RequestIdentity } from './journal';
import { type FoundEntry, lookUpEntry } from './lookUpEntry';
import type { SendOutcome } from './outcome';
import { joinInFlight, type OnSubmit, unknownOutcome } from './inFlight';
import {
  awaitConfirmation,
  EXPIRED,
  noteSent,
  type SubmitOptions,
  submitWithRetries,
  type SubmitResult,
} from './submitWithRetries';
import { reloadBalancesSoon } from './transactionHooks';

export interface Submission
  extends SubmitOptions, RequestIdentity, Pick<JournalEntry, 'address' | 'summary'> {
  callbacks?: SigningCallbacks;
  /** Whose balances change, besides the sender's. */
  parties?: string[];
}

/**
 * Submits the transactions that `sign` returns. Everything that the wallet sends to a chain is submitted here.
 *
 * A repeated request doesn't pay twice: as long as the journal holds it back, the earlier transaction is reported or
 * finished instead, and `sign` isn't called.
 *
 * Rejects only if nothing was submitted. After that, the result is always a `SendOutcome`.
 */
export function submitOnce(
  submission: Submission,
  sign: () => Promise<Uint8Array[]>,
): Promise<SendOutcome> {
  return joinInFlight(submission, async (onSubmit) => {
    const earlier = await findEarlier(submission);
    if (earlier && earlier.status !== 'expired') return finish(earlier, submission, onSubmit);
    return submitNew(submission, await sign(), onSubmit);
  });
}

/** Finishes the request's earlier transaction, if there is one: submits it again if needed, but creates no new one. */
export const finishEarlier = (submission: Submission): Promise<SendOutcome | undefined> =>
  joinInFlight(submission, async (onSubmit) => {
    const earlier = await findEarlier(submission);
    return earlier && finish(earlier, submission, onSubmit);
  });

/** Reads what has become of the request's earlier transaction, if there is one, and submits nothing. */
export async function lookUpEarlier(submission: Submission): Promise<SendOutcome | undefined> {
  const earlier = await findEarlier(submission);
  if (!earlier) return undefined;
  const { entry, status } = earlier;
  if (!status || status === 'notFound') return unknownOutcome(entry);
  const result = status === 'expired' ? EXPIRED : status === 'pending' ? 'taken' : status;
  return asEarlier(await settle(entry, result, submission), entry);
}

async function findEarlier(submission: Submission): Promise<FoundEntry | undefined> {
  const entry = await journal.findEarlier(submission);
  if (!entry) return undefined;
  // Nobody was told what became of it, perhaps because the app was closed
  if (entry.state === 'submitted') await journal.markUnclear(entry.transactionId);
  const earlier = await lookUpEntry(entry, submission.network);
  if (earlier.status === 'confirmed') await noteSent(earlier.entry, 'confirmed', submission);
  if (earlier.status === 'pending') await noteSent(earlier.entry, 'taken', submission);
  // In its new state it may no longer hold back this request
  const isExpired = earlier.status === 'expired';
  return isExpired || (await journal.findEarlier(submission)) ? earlier : undefined;
}

async function finish(
  { entry, status }: FoundEntry,
  submission: Submission,
  onSubmit: OnSubmit,
): Promise<SendOutcome> {
  const { callbacks } = submission;
  if (status === 'confirmed') return asEarlier(await settle(entry, status, submission), entry);
  if (status === 'expired') return settle(entry, EXPIRED, submission);
  assertNotCancelled(callbacks);
  callbacks?.onNetworkSubmit?.();
  // If no node knew it, nobody was told that it was sent: it is what the user asks for now, unless that is another swap
  const isAskedFor = entry.state === 'submitted' && entry.content === submission.content;
  const isEarlier = !isAskedFor || status === 'pending';
  onSubmit({ entry, isEarlier });
  const complete = status === 'pending' ? awaitConfirmation : submitWithRetries;
  const outcome = await settle(entry, await complete(entry, submission, true), submission);
  return isEarlier ? asEarlier(outcome, entry) : outcome;
}

/** It is the transaction of an earlier request, even if it only reached the network now. */
const asEarlier = (outcome: SendOutcome, { sentAt }: JournalEntry): SendOutcome =>
  outcome.status === 'sent' ? { ...outcome, status: 'sentEarlier', sentAt } : outcome;

async function submitNew(
  submission: Submission,
  signed: Uint8Array[],
  onSubmit: OnSubmit,
): Promise<SendOutcome> {
  const { key, address, summary, content, callbacks } = submission;
  const [first] = signed;
  if (!first) throw new Error('No transaction to send');
  const transactionId = decodeSignedTransaction(first).txn.txID();
  // The chain accepts identical bytes only once, so this must not be reported as a second payment
  const identical = await journal.findById(transactionId);
  if (identical)
    return finish(await lookUpEntry(identical, submission.network), submission, onSubmit);

  await callbacks?.onTransactionId?.(transactionId);
  const entry: JournalEntry = {
    key,
    address,
    summary,
    content,
    transactionId,
    signed: signed.map(bytesToBase64),
    sentAt: Date.now(),
    state: 'submitted',
    turn: await journal.nextTurn(submission),
  };
  await journal.add(entry);
  if (callbacks?.signal?.aborted) {
    await journal.remove(transactionId);
    throw new SigningCancelledError();
  }
  callbacks?.onNetworkSubmit?.(); // from here on it can't be cancelled
  onSubmit({ entry, isEarlier: false });
  const outcome = await settle(
    entry,
    await submitWithRetries(entry, submission, false),
    submission,
  );
  if (outcome.status === 'sent') callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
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
    if ('equal' in result) {
      const { transactionId, state, sentAt } = result.equal;
      const isConfirmed = state === 'confirmed';
      return { ...known, transactionId, status: 'sentEarlier', isConfirmed, sentAt };
    }
    if (result !== EXPIRED) await journal.remove(transactionId);
    const payer = await readPayer(submission.network, address, result.refusal);
    return { ...known, status: 'refused', reason: result.refusal, payer };
  }
  await noteSent(entry, result, submission);
  reloadBalancesSoon(address, ...(submission.parties ?? []));
  return { ...known, status: 'sent', isConfirmed: result === 'confirmed' };
}
