import { journal } from '@/services/transactions/send/journal/journal';
import { remainingRounds } from '@/services/transactions/send/journal/journalEntry';
import { networkOf } from '@/services/transactions/send/journal/signedTransactions';
import { isOpen } from '@/services/transactions/send/journal/transactionStatus';
import { lookUpEntry } from '@/services/transactions/send/lookUp/lookUpEntry';
import { readLastRound } from '@/services/transactions/send/lookUp/readStatus';
import type { SendOutcome } from '@/services/transactions/send/tell/outcome';
import { tellEarlier } from '@/services/transactions/send/tell/tellOutcome';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { findEarlier, isReplaceable, type RequestIdentity } from './earlier';
import { chooseLease, type Lease } from './lease';

/**
 * A transaction that takes the place of an earlier one must expire together with it. With fewer rounds, about 80 seconds, it
 * might not arrive in time, so the earlier one has to expire first.
 */
const MIN_ROUNDS = 30;

type Request = Pick<SendRequest, 'key' | 'content' | 'repeats' | 'isInEffect' | 'summary'>;

type Preparation =
  | {
      /** Why nothing new should be signed at the moment: an earlier transaction, or the state of the account. */
      obstacle: SendOutcome;
    }
  | {
      obstacle?: undefined;
      lease: Lease;
      /** With all that is known by now, for the last check before the submission. */
      identity: RequestIdentity;
    };

/**
 * Brings the journal up to date, and then finds out whether a new transaction may be built and signed for a request, and with
 * which lease. Submits nothing.
 */
export async function prepareRequest(request: Request): Promise<Preparation> {
  const { key, content, repeats, isInEffect, summary } = request;
  const identity: RequestIdentity = { key, content, repeats, isStateChange: !!isInEffect };
  const obstacle = await checkOpen(identity);
  if (obstacle) return { obstacle };

  const all = await journal.findAll();
  const earlier = findEarlier(all, identity);
  const confirmed = earlier.find((entry) => !isOpen(entry));
  if (!isInEffect) {
    if (confirmed) return { obstacle: await tellEarlier(confirmed, identity) };
    return { lease: chooseLease(all, identity), identity };
  }
  // While an earlier change can still arrive, even the present state must be sent, so that it stays
  if (!earlier.some(isOpen) && (await isInEffect()))
    return { obstacle: { status: 'inEffect', transactionId: '', summary } };
  // The state has told that an equal change of earlier has been undone. One that is confirmed from now on counts
  const checked = { ...identity, repeats: confirmed?.transactionId };
  return { lease: chooseLease(all, checked), identity: checked };
}

/** Looks up the earlier transactions that can still be confirmed. Returns what holds back the next one, if any. */
async function checkOpen(request: RequestIdentity): Promise<SendOutcome | undefined> {
  const open = findEarlier(await journal.findAll(), request).filter(isOpen);
  if (open.length === 0) return undefined;
  const [lastRound, ...found] = await Promise.all([
    unlessSlow(readLastRound(networkOf(open[0]!))),
    ...open.map((entry) => unlessSlow(lookUpEntry(entry))),
  ]);
  const held = found.find((entry) => entry?.status === 'pending');
  // One of them may have ended others
  for (const entry of findEarlier(await journal.findAll(), request).filter(isOpen)) {
    const rounds = remainingRounds(entry, lastRound) ?? MIN_ROUNDS;
    if (rounds === 0 && request.isStateChange) {
      // Nobody can say what became of it, but it can't arrive any more, and the state tells what is left to do
      await journal.update(entry.transactionId, () => ({ isGivenUp: true }));
      continue;
    }
    const isHeld = entry.transactionId === held?.transactionId;
    if (isReplaceable(entry, request) && !isHeld && rounds >= MIN_ROUNDS) continue;
    return tellEarlier(entry, request, lastRound);
  }
  return undefined;
}
