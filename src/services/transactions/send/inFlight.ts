import type { SigningCallbacks } from '@/services/transactions/types';
import { untilAborted } from '@/utils/async/untilAborted';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { journal, type JournalEntry } from './journal';
import { type SendOutcome, wasSent } from './outcome';

/** A silent node must hold nobody: the work goes on without them, and the journal keeps its end. */
const PATIENCE = 60_000;

/** What may have left the phone; `isEarlier`: for an earlier request. */
interface Submitted {
  entry: JournalEntry;
  isEarlier: boolean;
}
export type OnSubmit = (submitted: Submitted) => void;

interface Run<T = SendOutcome | undefined> {
  outcome: Promise<T>;
  submitted: Promise<Submitted>;
}

interface Asking {
  key: string;
  callbacks?: SigningCallbacks;
}

const runs = new Map<string, Run>();

/**
 * Who asks while an equal request is under way can't know its outcome, and must not pay beside it. Whoever has
 * waited long enough after a submission hears what is known by then.
 */
export async function joinInFlight<T extends SendOutcome | undefined>(
  { key, callbacks }: Asking,
  work: (onSubmit: OnSubmit) => Promise<T>,
): Promise<T | SendOutcome> {
  const left = untilAborted(callbacks?.signal);
  for (let other = runs.get(key); other; other = runs.get(key)) {
    const outcome = await patiently(other, left).catch(() => undefined);
    if (outcome && wasSent(outcome))
      return { sentAt: Date.now(), ...outcome, status: 'sentEarlier' };
    if (outcome && runs.get(key) === other) return outcome;
  }
  let onSubmit: OnSubmit = () => undefined;
  const submitted = new Promise<Submitted>((resolve) => (onSubmit = resolve));
  const run = { outcome: work(onSubmit).finally(() => runs.delete(key)), submitted };
  runs.set(key, run);
  return patiently(run, left);
}

async function patiently<T>(
  { outcome, submitted }: Run<T>,
  left: Promise<void>,
): Promise<T | SendOutcome> {
  const onItsWay = await Promise.race([submitted, outcome.then(() => undefined)]);
  if (!onItsWay) return outcome;
  const end = Promise.race([outcome, left.then(() => undefined)]);
  return (await withTimeLimit(end, PATIENCE)) ?? knownOf(onItsWay);
}

async function knownOf({ entry, isEarlier }: Submitted): Promise<SendOutcome> {
  const { transactionId, summary, sentAt } = entry;
  const state = (await journal.findById(transactionId))?.state;
  if (!state || state === 'submitted') return unknown(entry);
  const sent = { transactionId, ...(summary && { summary }), isConfirmed: state !== 'taken' };
  return isEarlier ? { ...sent, status: 'sentEarlier', sentAt } : { ...sent, status: 'sent' };
}

export async function unknown({ transactionId, summary }: JournalEntry): Promise<SendOutcome> {
  const known = { transactionId, ...(summary && { summary }), status: 'unknown' } as const;
  return (await journal.isStored()) ? known : { ...known, isUnnoted: true };
}
