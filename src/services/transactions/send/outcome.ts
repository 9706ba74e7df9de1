import { explainRefusal, type Payer } from '@/services/transactions/refusals';

/** The outcome of submitting a transaction or a group. Plain data, as routes contain it. */
export type SendOutcome = {
  /** For a group, the id of its first transaction. */
  transactionId: string;
  /** A short description of what was sent, for example "10 ZUN for UNIT". */
  summary?: string;
} & (
  | { status: 'sent'; isConfirmed: boolean }
  /** Nothing new was sent, as an equal request was sent earlier and nobody has said that it should be repeated. */
  | { status: 'sentEarlier'; isConfirmed: boolean; sentAt: number }
  /** Nothing was sent, and the transaction won't be confirmed later either. */
  | { status: 'refused'; reason: string; payer?: Payer }
  /**
   * It may have been sent. Repeating the request finishes the same transaction. With `isNotRecorded`, the journal could
   * not be stored, so this no longer works after a restart of the app.
   */
  | { status: 'unknown'; isNotRecorded?: true }
);

export type SentOutcome = Extract<SendOutcome, { status: 'sent' | 'sentEarlier' }>;

export type EarlierOutcome = Extract<SendOutcome, { status: 'sentEarlier' }>;

export const wasSent = (outcome: SendOutcome): outcome is SentOutcome =>
  outcome.status === 'sent' || outcome.status === 'sentEarlier';

/** The texts for an outcome, the same on every screen. `subject` is what was sent, in lower case: "swap", "claim". */
export function describeOutcome(
  outcome: SendOutcome,
  subject = 'transaction',
  explain = explainRefusal,
): { title: string; message: string } {
  const name = subject.replace(/(^|[ -])[a-z]/g, (start) => start.toUpperCase());
  const it = outcome.summary ? `${subject} (${outcome.summary})` : subject;
  switch (outcome.status) {
    case 'sent':
      return {
        title: `${name} Sent!`,
        message: `Your ${it} has been submitted to the network and will be confirmed shortly.`,
      };
    case 'sentEarlier':
      return {
        title: outcome.isConfirmed ? 'Already Sent' : 'Still Waiting',
        message: `You made this ${it} ${progressOf(outcome)} Nothing new was sent.`,
      };
    case 'refused':
      return { title: `${name} Failed`, message: explain(outcome.reason, outcome.payer) };
    case 'unknown': {
      const advice = outcome.isNotRecorded
        ? 'This phone could not make a note of it, so look in the explorer before you send it again.'
        : 'Try again without changing it: then it cannot be sent twice.';
      return {
        title: 'Not Confirmed Yet',
        message: `The network gave no clear answer, so it is not known whether this ${it} was sent. ${advice}`,
      };
    }
  }
}

/** For example "3 minutes ago. It has gone through." */
export const progressOf = ({ sentAt, isConfirmed }: EarlierOutcome) =>
  `${ago(sentAt)}. It ${isConfirmed ? 'has gone through' : 'is not confirmed yet and can still go through'}.`;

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
