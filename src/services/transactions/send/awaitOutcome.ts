import { readPayer } from '@/services/transactions/refusals';
import { untilAborted } from '@/utils/async/untilAborted';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { followPayments } from './followPayments';
import type { SubmitResult } from './handIn';
import { journal, type JournalEntry } from './journal';
import { networkOf } from './lookUp';
import type { EarlierOutcome, SendOutcome } from './outcome';

/** How long callers wait after a submission. The work then continues in the background, and updates the journal. */
const MAX_WAIT_MS = 60_000;

/** What the user is told of a submitted transaction: its result or, if that takes too long, what is known by then. */
export async function awaitOutcome(
  entry: JournalEntry,
  work: Promise<SubmitResult>,
  signal?: AbortSignal,
): Promise<SendOutcome> {
  const unlessAborted = Promise.race([work, untilAborted(signal).then(() => undefined)]);
  const result = await withTimeLimit(unlessAborted, MAX_WAIT_MS);
  return describeResult(entry, result ?? (await readResult(entry)));
}

async function readResult({ transactionId }: JournalEntry): Promise<SubmitResult> {
  const state = (await journal.findById(transactionId))?.state;
  return state === 'taken' || state === 'confirmed' ? state : 'unknown';
}

async function describeResult(entry: JournalEntry, result: SubmitResult): Promise<SendOutcome> {
  const { transactionId, address } = entry;
  const known = identify(entry);
  if (result === 'unknown')
    return { ...known, status: result, ...(!journal.isStored() && { isNotRecorded: true }) };
  if (result === 'expired') {
    await journal.markTold(transactionId, 'failed');
    return { ...known, status: result };
  }
  if (typeof result === 'string') {
    await journal.markTold(transactionId, 'sent');
    if (result === 'taken') void followPayments();
    return { ...known, status: 'sent', isConfirmed: result === 'confirmed' };
  }
  if ('other' in result) return describeEarlier(result.other);
  // The user knows it now, so the history needn't show it
  await journal.remove(transactionId);
  const payer = await readPayer(networkOf(entry), address, result.refusal);
  return { ...known, status: 'refused', reason: result.refusal, payer };
}

/** `isChecked`: the network was asked what has become of it. */
export async function describeEarlier(
  entry: JournalEntry,
  isChecked = true,
): Promise<EarlierOutcome> {
  const { transactionId, state, sentAt } = entry;
  if (state !== 'confirmed') return { ...identify(entry), status: 'unfinished', sentAt, isChecked };
  await journal.markTold(transactionId, 'sent');
  return { ...identify(entry), status: 'sentEarlier', sentAt };
}

const identify = ({ transactionId, summary }: JournalEntry) => ({
  transactionId,
  ...(summary && { summary }),
});
