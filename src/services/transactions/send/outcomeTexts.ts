import { explainNodeMessage, explainRefusal } from '@/services/transactions/refusals';
import { formatRecentTime } from '@/utils/dateFormat';
import type { SendOutcome } from './outcome';

const FINISHES = 'Try again: that finishes this one, and never sends a second.';

/** The texts for an outcome, the same on every screen. `subject` is what was sent, in lower case: "swap", "claim". */
export function describeOutcome(
  outcome: SendOutcome,
  subject = 'transaction',
  explain = explainRefusal,
): { title: string; message: string } {
  const { status, summary, sentAt, until, refusal = '', payer, isEarlier } = outcome;
  const name = subject.replace(/(^|[ -])[a-z]/g, (start) => start.toUpperCase());
  const it = summary ? `${subject} (${summary})` : subject;
  const itThen = sentAt === undefined ? it : `${it} of ${formatRecentTime(sentAt)}`;
  const stillPossible = until ? ` It can still go through until ${formatRecentTime(until)}.` : '';
  switch (status) {
    case 'inEffect':
      return {
        title: 'Nothing to Do',
        message: `Your ${it} is already in effect. Nothing was sent.`,
      };
    case 'overtaken':
      return {
        title: 'Not Sent',
        message: `An earlier change${summary ? ` (${summary})` : ''} came first. Nothing new was sent.${stillPossible} Make this one ${until ? 'after that' : 'again in a moment'}.`,
      };
    case 'refused':
      return { title: `${name} Failed`, message: explain(refusal, payer) };
    case 'expired':
      return {
        title: `${name} Expired`,
        message: `The network did not confirm your ${itThen} in time, and will not do so any more. Nothing was sent.`,
      };
    case 'unknown':
      if (isEarlier) break;
      return {
        title: 'Not Confirmed Yet',
        message: outcome.isNotRecorded
          ? `It is not known whether this ${it} was sent. This phone could not make a note of it, so look in the explorer before you send it again.`
          : `${refusal ? `The network has not confirmed this ${it}. ${explainNodeMessage(refusal, payer)}` : `The network gave no clear answer, so it is not known whether this ${it} was sent.`}${stillPossible} ${FINISHES}`,
      };
    case 'pending':
    case 'confirmed':
      if (isEarlier) break;
      return {
        title: `${name} Sent!`,
        message: `Your ${itThen} ${status === 'confirmed' && sentAt !== undefined ? 'has gone through' : 'has been submitted to the network and will be confirmed shortly'}.`,
      };
  }
  const made = `You made this ${it} ${describeEarlier(outcome)}`;
  return status === 'confirmed'
    ? { title: 'Already Sent', message: `${made} Nothing new was sent.` }
    : { title: 'Not Confirmed Yet', message: `${made} Finish it before you make another.` };
}

/** For example "at 14:03. It has gone through." or "2 times since yesterday, the last time at 14:03. All have gone through." */
export function describeEarlier({ status, sentAt = 0, until, count = 1 }: SendOutcome): string {
  const time = formatRecentTime(sentAt);
  if (status === 'confirmed')
    return count === 1
      ? `at ${time}. It has gone through.`
      : `${count} times within a day, the last time at ${time}. All have gone through.`;
  if (status === 'pending') return `at ${time}. It is on its way.`;
  return until
    ? `at ${time}. It is not confirmed yet, and can still go through until ${formatRecentTime(until)}.`
    : `at ${time}. Whether it has gone through cannot be checked at the moment.`;
}
