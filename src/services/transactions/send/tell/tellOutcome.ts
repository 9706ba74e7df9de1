import { endOfRounds } from '@/services/network/roundTime';
import { isLeaseTaken, readPayer } from '@/services/transactions/refusals';
import { toldNow } from '@/services/transactions/send/journal/corrections';
import { journal } from '@/services/transactions/send/journal/journal';
import {
  findConfirmedInstead,
  type JournalEntry,
  remainingRounds,
} from '@/services/transactions/send/journal/journalEntry';
import { networkOf } from '@/services/transactions/send/journal/signedTransactions';
import {
  readConfirmationTime,
  readLastRound,
} from '@/services/transactions/send/lookUp/readStatus';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { untilAborted } from '@/utils/async/untilAborted';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { followPayments } from './followPayments';
import type { SendOutcome } from './outcome';

/** How long callers wait after a submission. The work then continues in the background, and updates the journal. */
const MAX_WAIT_MS = 60_000;

/** What the user is told of a submitted transaction: its result or, if that takes too long, what is known by then. */
export async function tellOutcome(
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
  return instead ? tellEarlier(instead, entry) : outcomeOf(entry);
}

/**
 * What the user is told of an earlier transaction because of which a new one, `wanted`, was not sent. `lastRound` is only
 * needed if the earlier one can still be confirmed. It is undefined if the network doesn't answer.
 */
export async function tellEarlier(
  earlier: JournalEntry,
  wanted: Pick<JournalEntry, 'content'>,
  lastRound?: number | Promise<number | undefined>,
): Promise<SendOutcome> {
  await noteTold(earlier);
  const { status, sentAt, isStateChange, content, told } = earlier;
  const about = { ...identify(earlier), sentAt };
  const hasArrived = status === 'pending' || status === 'confirmed';
  // An account has a key or it doesn't, whichever of two equal changes has given it
  if (isStateChange && hasArrived && content === wanted.content) return { ...about, status };
  if (isStateChange && hasArrived) return { ...about, status: 'overtaken', isEarlier: true };
  if (status === 'pending') return { ...about, status, isEarlier: true };
  if (status === 'confirmed')
    return { ...about, status, isEarlier: true, ...(await describeConfirmed(earlier)) };
  const details = await describeOpen(earlier, await lastRound);
  // What was refused isn't finished but made again, as soon as that can't be one too many
  const hasToWait = isStateChange || (status === 'refused' && told !== 'sent' && !!details.until);
  return hasToWait
    ? {
        ...about,
        status: 'overtaken',
        isEarlier: true,
        until: details.until,
        ...(status === 'refused' && { refusal: earlier.refusal }),
      }
    : { ...about, status: 'unknown', isEarlier: true, ...details };
}

/**
 * Notes that the user is told what `entry` says, which may be outdated by now. Then follows the transaction, so that the user
 * learns if it ends otherwise.
 */
async function noteTold({ transactionId, status }: JournalEntry): Promise<void> {
  await journal.update(transactionId, ({ told }) => toldNow({ status, told }));
  void followPayments();
}

async function outcomeOf(entry: JournalEntry): Promise<SendOutcome> {
  const { status } = entry;
  if (status === 'refused') return { ...identify(entry), status, ...(await explain(entry)) };
  if (status !== 'unknown') return { ...identify(entry), status };
  const lastRound = await unlessSlow(readLastRound(networkOf(entry)));
  return { ...identify(entry), status, ...(await describeOpen(entry, lastRound)) };
}

const identify = ({ transactionId, summary }: JournalEntry) => ({
  transactionId,
  ...(summary && { summary }),
});

async function describeConfirmed(entry: JournalEntry): Promise<Partial<SendOutcome>> {
  const { transactionId, sentAt } = entry;
  // By the clock of the chain, as that of the phone may be wrong
  const confirmedAt = await unlessSlow(readConfirmationTime(transactionId, networkOf(entry)));
  return { sentAt: confirmedAt ?? sentAt, count: await journal.countEqual(entry) };
}

/** Until when it can still be confirmed, and why a node has refused it. */
async function describeOpen(
  entry: JournalEntry,
  lastRound: number | undefined,
): Promise<Partial<SendOutcome>> {
  const rounds = remainingRounds(entry, lastRound);
  return {
    ...(!journal.isStored() && { isNotRecorded: true }),
    ...(rounds && { until: endOfRounds(rounds) }),
    // What would have to change no longer matters once it can't be confirmed any more
    ...(rounds !== 0 && (await explain(entry))),
  };
}

async function explain(entry: JournalEntry): Promise<Partial<SendOutcome>> {
  const { refusal, address } = entry;
  // That may have been this very one: phones repeat a request by themselves if its connection breaks
  if (!refusal || isLeaseTaken(refusal)) return {};
  const payer = await unlessSlow(readPayer(networkOf(entry), address, refusal));
  return { refusal, ...(payer && { payer }) };
}
