import { endOfRounds } from '@/services/network/roundTime';
import { readPayer } from '@/services/transactions/refusals';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { journal } from './journal';
import { type JournalEntry, remainingRounds } from './journalEntry';
import { isLeaseTaken } from './lease';
import type { SendOutcome } from './outcome';
import { readConfirmationTime, readLastRound } from './readStatus';
import { networkOf } from './signedTransactions';

/** What the user is told of a transaction. */
export async function outcomeOf(entry: JournalEntry): Promise<SendOutcome> {
  const { status } = entry;
  if (status === 'refused') return { ...identify(entry), status, ...(await explain(entry)) };
  if (status !== 'unknown') return { ...identify(entry), status };
  const lastRound = await unlessSlow(readLastRound(networkOf(entry)));
  return { ...identify(entry), status, ...(await describeOpen(entry, lastRound)) };
}

/**
 * What the user is told of an earlier transaction because of which a new one, `wanted`, was not sent. `lastRound` is only
 * needed if the earlier one can still be confirmed. It is undefined if the network doesn't answer.
 */
export async function outcomeOfEarlier(
  earlier: JournalEntry,
  wanted: Pick<JournalEntry, 'content'>,
  lastRound?: number,
): Promise<SendOutcome> {
  const { status, sentAt, isStateChange, content, told } = earlier;
  const about = { ...identify(earlier), sentAt };
  const hasArrived = status === 'pending' || status === 'confirmed';
  // An account has a key or it doesn't, whichever of two equal changes has given it
  if (isStateChange && hasArrived && content === wanted.content) return { ...about, status };
  if (isStateChange && hasArrived) return { ...about, status: 'overtaken', isEarlier: true };
  if (status === 'pending') return { ...about, status, isEarlier: true };
  if (status === 'confirmed')
    return { ...about, status, isEarlier: true, ...(await describeConfirmed(earlier)) };
  const details = await describeOpen(earlier, lastRound);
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
