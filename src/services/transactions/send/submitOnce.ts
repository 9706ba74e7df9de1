import { bytesToBase64, decodeSignedTransaction } from 'algosdk';

import { SigningCancelledError } from '@/services/transactions/cancellation';
import type { SigningCallbacks } from '@/services/transactions/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { awaitOutcome, describeEarlier } from './awaitOutcome';
import { handIn, type SubmitOptions } from './handIn';
import { isOpen, journal, type JournalEntry, type RequestIdentity } from './journal';
import { countRemainingRounds, lookUp } from './lookUp';
import type { SendOutcome } from './outcome';

/** The user doesn't wait longer for a slow network before being told that an earlier transaction is unclear. */
const MAX_LOOKUP_MS = 3_000;

interface Repeatable extends RequestIdentity, Pick<JournalEntry, 'summary'> {
  /**
   * For changes of the account's state, such as an opt-in: reads whether it is as requested. This decides what is left to
   * do, and not an earlier transaction, as the state may have been changed back since, also by another phone.
   */
  isInEffect?: () => Promise<boolean>;
}

export interface Submission
  extends SubmitOptions, Repeatable, Pick<JournalEntry, 'address' | 'parties' | 'counted'> {
  callbacks?: SigningCallbacks;
}

/**
 * Signs and submits new transactions. Everything that the wallet sends to a chain is submitted here.
 *
 * It never finishes an earlier transaction. If an equal one is unclear, or has gone through and nobody has said that it
 * should be made again, nothing is signed, and the outcome names that one.
 *
 * Rejects only if nothing was submitted. After that, the result is always a `SendOutcome`.
 */
export async function submitOnce(
  submission: Submission,
  sign: () => Promise<Uint8Array[]>,
): Promise<SendOutcome> {
  const earlier = await findEarlier(submission);
  if (earlier) return earlier;
  const signed = await sign();
  const [first] = signed;
  if (!first) throw new Error('No transaction to send');
  const transactionId = decodeSignedTransaction(first).txn.txID();
  const { key, content, address, summary, parties, counted, callbacks } = submission;
  await callbacks?.onTransactionId?.(transactionId);
  const entry: JournalEntry = {
    ...{ key, content, address, summary, parties, counted, transactionId },
    signed: signed.map(bytesToBase64),
    sentAt: Date.now(),
    state: 'submitted',
    turn: await journal.nextTurn(submission),
    isStateChange: !!submission.isInEffect,
  };
  const other = await journal.add(entry, submission);
  if (other) return describeEarlier(other);
  if (callbacks?.signal?.aborted) {
    await journal.remove(transactionId);
    throw new SigningCancelledError();
  }
  callbacks?.onNetworkSubmit?.(); // from here on it can't be cancelled
  const outcome = await awaitOutcome(entry, handIn(entry, submission), callbacks?.signal);
  if (outcome.status === 'sent') callbacks?.onNetworkConfirmed?.(transactionId);
  return outcome;
}

/** Why `submitOnce` would sign nothing: an earlier transaction, or the state of the account. Submits nothing itself. */
export async function findEarlier(request: Repeatable): Promise<SendOutcome | undefined> {
  for (;;) {
    const entry = await journal.findEarlier(request);
    if (!entry) break;
    if (!isOpen(entry)) return describeEarlier(entry);
    const found = await withTimeLimit(lookUp(entry), MAX_LOOKUP_MS);
    const hasEnded = found?.status === 'confirmed' || found?.status === 'expired';
    if (hasEnded) continue;
    // Nobody can say what became of it, but if it can't arrive any more, the state tells what is left to do
    const isOver = !found?.status && request.isInEffect && (await hasExpired(entry));
    if (!isOver) return describeEarlier(found?.entry ?? entry, !!found?.status);
    await journal.giveUp(entry.transactionId);
  }
  const isDone = await request.isInEffect?.();
  return isDone ? { status: 'inEffect', transactionId: '', summary: request.summary } : undefined;
}

async function hasExpired(entry: JournalEntry): Promise<boolean> {
  const remainingRounds = countRemainingRounds(entry).catch(() => undefined);
  return (await withTimeLimit(remainingRounds, MAX_LOOKUP_MS)) === 0;
}
