import { explainRefusal, type Payer } from '@/services/transactions/refusals';

/** The outcome of a request, or of finishing an earlier one. Plain data, as routes contain it. */
export type SendOutcome = {
  /** For a group, the id of its first transaction. */
  transactionId: string;
  /** What was sent, and to whom, for example "10 ZUN to bob.zun". */
  summary?: string;
} & (
  | {
      status: 'sent';
      isConfirmed: boolean;
      /** Only set if an earlier transaction was finished. */
      sentAt?: number;
    }
  /** Nothing was sent, and the transaction won't be confirmed later either. */
  | { status: 'refused'; reason: string; payer?: Payer }
  | { status: 'expired'; sentAt?: number }
  /**
   * It may have been sent. `finishTransaction` finds that out, and submits it again if needed. With `isNotRecorded`, the
   * journal could not be stored, so this no longer works after a restart of the app.
   */
  | { status: 'unknown'; isNotRecorded?: true }
  /** The account is already as requested, so nothing was signed. The id is empty. */
  | { status: 'inEffect' }
  | EarlierStatus
);

/** Nothing new was signed or sent, because of an earlier transaction. */
type EarlierStatus =
  /** An equal one has gone through, and nobody has said that it should be made again. */
  | { status: 'sentEarlier'; sentAt: number }
  /** It must be finished first. `isChecked`: it can still go through. Otherwise this could not be looked up. */
  | { status: 'unfinished'; sentAt: number; isChecked: boolean };

export type EarlierOutcome = Extract<SendOutcome, EarlierStatus>;

/** What was requested is done or on its way, now or from earlier. */
export const isFulfilled = ({ status }: SendOutcome) =>
  status === 'sent' || status === 'sentEarlier' || status === 'inEffect';

/** It may have been sent, and can be finished with `finishTransaction`. */
export const isUnclear = ({ status }: SendOutcome) =>
  status === 'unknown' || status === 'unfinished';

/** Nothing was sent, and the user can make the request again. */
export const hasFailed = ({ status }: SendOutcome) => status === 'refused' || status === 'expired';

/** The texts for an outcome, the same on every screen. `subject` is what was sent, in lower case: "swap", "claim". */
export function describeOutcome(
  outcome: SendOutcome,
  subject = 'transaction',
  explain = explainRefusal,
): { title: string; message: string } {
  const name = subject.replace(/(^|[ -])[a-z]/g, (start) => start.toUpperCase());
  const it = outcome.summary ? `${subject} (${outcome.summary})` : subject;
  switch (outcome.status) {
    case 'sent': {
      const { sentAt, isConfirmed } = outcome;
      const when = sentAt === undefined ? '' : ` of ${ago(sentAt)}`;
      const progress =
        sentAt !== undefined && isConfirmed
          ? 'has gone through'
          : 'has been submitted to the network and will be confirmed shortly';
      return { title: `${name} Sent!`, message: `Your ${it}${when} ${progress}.` };
    }
    case 'refused':
      return { title: `${name} Failed`, message: explain(outcome.reason, outcome.payer) };
    case 'expired': {
      const when = outcome.sentAt === undefined ? '' : ` of ${ago(outcome.sentAt)}`;
      return {
        title: `${name} Expired`,
        message: `The network did not confirm your ${it}${when} in time, and will not do so any more. Nothing was sent.`,
      };
    }
    case 'inEffect':
      return {
        title: 'Nothing to Do',
        message: `Your ${it} is already in effect. Nothing was sent.`,
      };
    case 'sentEarlier':
      return {
        title: 'Already Sent',
        message: `You made this ${it} ${progressOf(outcome)} Nothing new was sent.`,
      };
    case 'unfinished':
      return {
        title: 'Not Confirmed Yet',
        message: `You made this ${it} ${progressOf(outcome)} Finish it before you make another.`,
      };
    case 'unknown': {
      const advice = outcome.isNotRecorded
        ? 'This phone could not make a note of it, so look in the explorer before you send it again.'
        : 'Try again: that finishes this one, and never sends a second.';
      return {
        title: 'Not Confirmed Yet',
        message: `The network gave no clear answer, so it is not known whether this ${it} was sent. ${advice}`,
      };
    }
  }
}

/** For example "3 minutes ago. It has gone through." */
export function progressOf(earlier: EarlierOutcome): string {
  const when = ago(earlier.sentAt);
  if (earlier.status === 'sentEarlier') return `${when}. It has gone through.`;
  return earlier.isChecked
    ? `${when}. It is not confirmed yet, and can still go through.`
    : `${when}. Whether it has gone through cannot be checked at the moment.`;
}

const units = [
  ['day', 24 * 3_600_000],
  ['hour', 3_600_000],
  ['minute', 60_000],
] as const;

function ago(time: number): string {
  for (const [unit, length] of units) {
    const count = Math.floor((Date.now() - time) / length);
    if (count > 0) return `${count} ${unit}${count > 1 ? 's' : ''} ago`;
  }
  return 'a moment ago';
}
