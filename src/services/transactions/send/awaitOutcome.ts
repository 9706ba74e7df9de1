import { untilAborted } from '@/utils/async/untilAborted';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { outcomeOfEarlier, outcomeOf } from './outcomeOf';
import { journal } from './journal';
import { findConfirmedInstead, type JournalEntry } from './journalEntry';
import { noteTold } from './noteTold';
import type { SendOutcome } from './outcome';

/** How long callers wait after a submission. The work then continues in the background, and updates the journal. */
const MAX_WAIT_MS = 60_000;

/** What the user is told of a submitted transaction: its result or, if that takes too long, what is known by then. */
export async function awaitOutcome(
  submitted: JournalEntry,
  work: Promise<unknown>,
  signal?: AbortSignal,
): Promise<SendOutcome> {
  await withTimeLimit(Promise.race([work, untilAborted(signal)]), MAX_WAIT_MS);
  const all = await journal.findAll();
  const { transactionId } = submitted;
  const entry = all.find((other) => other.transactionId === transactionId) ?? submitted;
  const instead = findConfirmedInstead(all, entry);
  await noteTold(entry);
  if (!instead) return outcomeOf(entry);
  await noteTold(instead);
  return outcomeOfEarlier(instead, entry);
}
