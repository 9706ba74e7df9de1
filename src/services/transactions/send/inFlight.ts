import type { SigningCallbacks } from '@/services/transactions/types';
import { untilAborted } from '@/utils/async/untilAborted';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { journal, type JournalEntry, type RequestIdentity } from './journal';
import { type SendOutcome, wasSent } from './outcome';

/** How long callers wait after a submission. The work then continues in the background, and updates the journal. */
const MAX_WAIT_MS = 60_000;

/** A transaction that a node may have received. `isEarlier`: the user may know already that it was sent. */
interface Submitted {
  entry: JournalEntry;
  isEarlier: boolean;
}
export type OnSubmit = (submitted: Submitted) => void;

interface InFlightRequest<T = SendOutcome | undefined> {
  outcome: Promise<T>;
  submitted: Promise<Submitted>;
}

const inFlight = new Map<string, InFlightRequest>();

/**
 * Runs `work`, but not while an equal request, which has the same `key`, is signed or held back by the journal. If that
 * one was sent or still hasn't finished after the longest wait, its outcome is returned and `work` isn't run.
 */
export async function joinInFlight<T extends SendOutcome | undefined>(
  { callbacks, ...request }: RequestIdentity & { callbacks?: SigningCallbacks },
  work: (onSubmit: OnSubmit) => Promise<T>,
): Promise<T | SendOutcome> {
  const { key } = request;
  const aborted = untilAborted(callbacks?.signal);
  for (let other = inFlight.get(key); other; other = inFlight.get(key)) {
    const isSubmitted = await Promise.race([other.submitted, undefined]);
    if (isSubmitted && !(await journal.findEarlier(request))) {
      // The user wants another one
      forget(key, other);
      continue;
    }
    const outcome = await waitForOutcome(other, aborted).catch(() => undefined);
    if (outcome && wasSent(outcome))
      return { sentAt: Date.now(), ...outcome, status: 'sentEarlier' };
    const isUnfinished = inFlight.get(key) === other;
    if (outcome && isUnfinished) return outcome;
  }
  let onSubmit: OnSubmit = () => undefined;
  const submitted = new Promise<Submitted>((resolve) => (onSubmit = resolve));
  const started: InFlightRequest<T> = {
    outcome: work(onSubmit).finally(() => forget(key, started)),
    submitted,
  };
  inFlight.set(key, started);
  return waitForOutcome(started, aborted);
}

function forget(key: string, request: InFlightRequest): void {
  if (inFlight.get(key) === request) inFlight.delete(key);
}

/** The time limit and `aborted` only count from the submission: until then, the user may take any time to sign. */
async function waitForOutcome<T>(
  { outcome, submitted }: InFlightRequest<T>,
  aborted: Promise<void>,
): Promise<T | SendOutcome> {
  const submission = await Promise.race([submitted, outcome.then(() => undefined)]);
  if (!submission) return outcome;
  const outcomeUnlessAborted = Promise.race([outcome, aborted.then(() => undefined)]);
  return (await withTimeLimit(outcomeUnlessAborted, MAX_WAIT_MS)) ?? readCurrentOutcome(submission);
}

async function readCurrentOutcome({ entry, isEarlier }: Submitted): Promise<SendOutcome> {
  const { transactionId, summary, sentAt } = entry;
  const state = (await journal.findById(transactionId))?.state;
  if (state !== 'taken' && state !== 'confirmed') return unknownOutcome(entry);
  const sent = { transactionId, ...(summary && { summary }), isConfirmed: state === 'confirmed' };
  return isEarlier ? { ...sent, status: 'sentEarlier', sentAt } : { ...sent, status: 'sent' };
}

export async function unknownOutcome({
  transactionId,
  summary,
}: JournalEntry): Promise<SendOutcome> {
  const known = { transactionId, ...(summary && { summary }), status: 'unknown' } as const;
  return (await journal.markUnclear(transactionId)) ? known : { ...known, isNotRecorded: true };
}
