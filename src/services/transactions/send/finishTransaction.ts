import { isLeaseTaken } from '@/services/transactions/refusals';
import { journal } from './journal/journal';
import { findConfirmedInstead, type JournalEntry } from './journal/journalEntry';
import { isOpen } from './journal/transactionStatus';
import { lookUpWithRivals } from './lookUp/lookUpEntry';
import { awaitConfirmation, submitEntry } from './submitEntry';
import type { SendOutcome } from './tell/outcome';
import { tellOutcome } from './tell/tellOutcome';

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
  return { sentAt: entry.sentAt, ...(await tellOutcome(entry, finish(entry), signal)) };
}

async function finish(entry: JournalEntry): Promise<void> {
  const found = await lookUpWithRivals(entry);
  if (found && !isOpen(found)) return;
  if (found?.status === 'pending') return awaitConfirmation(found, true);
  // Perhaps another one was confirmed, and its lease has ended since: then the same bytes could be confirmed, too
  if (found ? findConfirmedInstead(await journal.findAll(), found) : isLeaseTaken(entry.refusal))
    return;
  await submitEntry(entry, { mayHaveArrived: entry.status !== 'refused' });
}
