import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { isReplaceable, journal, type RequestIdentity } from './journal';
import type { JournalEntry } from './journalEntry';
import type { SendOutcome } from './outcome';
import { refreshEntry } from './refreshEntry';
import { countRemainingRounds } from './signedTransactions';
import { tellEarlierOutcome, tellOutcome } from './tellOutcome';
import { isOpen } from './transactionStatus';

/** The user doesn't wait longer for a slow network before being told that an earlier transaction is unclear. */
const MAX_LOOKUP_MS = 3_000;

/**
 * A transaction that takes the place of an earlier one must expire together with it. With fewer rounds, about 80 seconds, it
 * might not arrive in time, so the earlier one has to expire first.
 */
const MIN_ROUNDS = 30;

/**
 * Why nothing new should be signed for a request at the moment: an earlier transaction, or the state of the account. Undefined
 * if there is no reason. Submits nothing, but brings the journal up to date first.
 */
export async function findObstacle(
  request: RequestIdentity & Pick<SendOutcome, 'summary'>,
): Promise<SendOutcome | undefined> {
  const { isInEffect, summary } = request;
  for (const entry of await journal.findEarlier(request)) {
    const obstacle = isOpen(entry) && (await lookUpObstacle(entry, request));
    if (obstacle) return obstacle;
  }
  // What was open may have gone through by now
  const earlier = await journal.findEarlier(request);
  const confirmed = earlier.find((entry) => !isOpen(entry));
  if (confirmed) return tellEarlierOutcome(confirmed);
  // While an earlier change can still arrive, even the present state must be sent, so that it stays
  const isDone = earlier.length === 0 && (await isInEffect?.());
  return isDone ? { status: 'inEffect', transactionId: '', summary } : undefined;
}

async function lookUpObstacle(
  noted: JournalEntry,
  request: RequestIdentity,
): Promise<SendOutcome | undefined> {
  const found = await withTimeLimit(refreshEntry(noted), MAX_LOOKUP_MS);
  const entry = found ?? noted;
  if (!isOpen(entry)) return undefined;
  const counting = countRemainingRounds(entry).catch(() => undefined);
  const rounds = await withTimeLimit(counting, MAX_LOOKUP_MS);
  if (rounds === 0 && request.isInEffect) {
    // Nobody can say what became of it, but it can't arrive any more, and the state tells what is left to do
    await journal.remove(entry.transactionId);
    return undefined;
  }
  const isHeld = found?.status === 'pending';
  const isTooLate = rounds !== undefined && rounds < MIN_ROUNDS;
  if (isReplaceable(request)(entry) && !isHeld && !isTooLate) return undefined;
  const isWanted = isHeld && request.isInEffect && entry.content === request.content;
  return isWanted
    ? { ...(await tellOutcome(entry)), sentAt: entry.sentAt }
    : tellEarlierOutcome(entry);
}
