import { awaitOutcome } from './awaitOutcome';
import { awaitConfirmation, handIn, type SubmitResult } from './handIn';
import { journal, type JournalEntry } from './journal';
import { lookUp } from './lookUp';
import type { SendOutcome } from './outcome';

/**
 * Finds out what has become of a transaction whose outcome was unclear, submits the same bytes again if no node knows them
 * and they can still be confirmed, and returns how it ended. Never makes a new transaction, so it needs no PIN. Never
 * rejects.
 */
export async function finishTransaction(
  unclear: Pick<SendOutcome, 'transactionId' | 'status'>,
  signal?: AbortSignal,
): Promise<SendOutcome> {
  const { transactionId } = unclear;
  const entry = await journal.findById(transactionId);
  if (!entry) return { transactionId, status: 'unknown', isNotRecorded: true };
  const { sentAt } = entry;
  const outcome = await awaitOutcome(entry, finish(entry), signal);
  if (outcome.status !== 'sent') return outcome;
  if (unclear.status !== 'unfinished') return { ...outcome, sentAt };
  // The user has asked for a new one, and must not take this one for it
  return outcome.isConfirmed
    ? { ...outcome, status: 'sentEarlier', sentAt }
    : { ...outcome, status: 'unfinished', sentAt, isChecked: true };
}

async function finish(noted: JournalEntry): Promise<SubmitResult> {
  const { entry, status } = await lookUp(noted);
  if (entry !== noted) return { other: entry };
  if (status === 'expired' && entry.refusal) return { refusal: entry.refusal };
  if (status === 'confirmed' || status === 'expired') return status;
  if (status === 'pending') return awaitConfirmation(entry, true);
  // Another phone has its bytes
  return entry.insteadOf ? 'unknown' : handIn(entry, {}, true);
}
