import { untilAborted } from '@/utils/async/untilAborted';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { journal } from './journal';
import type { JournalEntry } from './journalEntry';
import type { SendOutcome } from './outcome';
import { tellEarlierOutcome, tellOutcome } from './tellOutcome';

/** How long callers wait after a submission. The work then continues in the background, and updates the journal. */
const MAX_WAIT_MS = 60_000;

/** What the user is told of a submitted transaction: its result or, if that takes too long, what is known by then. */
export async function awaitOutcome(
  entry: JournalEntry,
  work: Promise<JournalEntry>,
  signal?: AbortSignal,
): Promise<SendOutcome> {
  const unlessAborted = Promise.race([work, untilAborted(signal).then(() => undefined)]);
  const result =
    (await withTimeLimit(unlessAborted, MAX_WAIT_MS)) ??
    (await journal.findById(entry.transactionId)) ??
    entry;
  // An account has a key or it doesn't, whichever of two equal changes was confirmed. But of two payments one is the first
  const isSame = result.isStateChange
    ? result.content === entry.content
    : result.transactionId === entry.transactionId;
  return isSame ? tellOutcome(result) : tellEarlierOutcome(result);
}
