import { awaitOutcome } from './awaitOutcome';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import { isLeaseTaken } from './lease';
import type { SendOutcome } from './outcome';
import { refreshEntry } from './refreshEntry';
import { awaitConfirmation, submitEntry } from './submitEntry';
import { isOpen } from './transactionStatus';

/**
 * Finds out what has become of a transaction whose outcome was unclear, submits the same bytes again if no node knows them
 * and they can still be confirmed, and returns how it ended. If an equal one was confirmed instead, the outcome says so
 * (`isEarlier`), as the user may know that one already. Never makes a new transaction, so it needs no PIN. Never rejects.
 */
export async function finishTransaction(
  transactionId: string,
  signal?: AbortSignal,
): Promise<SendOutcome> {
  const entry = await journal.findById(transactionId);
  if (!entry) return { transactionId, status: 'unknown', isNotRecorded: true };
  // By now, the entry may be about another one that was confirmed instead
  const asked = {
    ...entry,
    ...entry.alternatives?.find((sent) => sent.transactionId === transactionId),
  };
  return { sentAt: asked.sentAt, ...(await awaitOutcome(asked, finish(entry), signal)) };
}

async function finish(noted: JournalEntry): Promise<JournalEntry> {
  const found = await refreshEntry(noted);
  if (found && !isOpen(found)) return found;
  if (found?.status === 'pending') return awaitConfirmation(found, true);
  // Perhaps an alternative was confirmed, and its lease has expired since: then the same bytes could be confirmed, too
  if (!found && (noted.alternatives || isLeaseTaken(noted.refusal))) return noted;
  return submitEntry(noted, { mayHaveArrived: noted.status !== 'refused' });
}
