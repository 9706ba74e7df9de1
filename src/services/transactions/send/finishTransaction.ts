import { awaitOutcome } from './awaitOutcome';
import { journal } from './journal';
import { findConfirmedInstead, type JournalEntry } from './journalEntry';
import { isLeaseTaken } from './lease';
import type { SendOutcome } from './outcome';
import { refreshWithRivals } from './refreshEntry';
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
  return { sentAt: entry.sentAt, ...(await awaitOutcome(entry, finish(entry), signal)) };
}

async function finish(entry: JournalEntry): Promise<void> {
  const found = await refreshWithRivals(entry);
  if (found && !isOpen(found)) return;
  if (found?.status === 'pending') return awaitConfirmation(found, true);
  // Perhaps another one was confirmed, and its lease has ended since: then the same bytes could be confirmed, too
  if (found ? findConfirmedInstead(await journal.findAll(), found) : isLeaseTaken(entry.refusal))
    return;
  await submitEntry(entry, { mayHaveArrived: entry.status !== 'refused' });
}
