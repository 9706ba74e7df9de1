import { explainNodeMessage, explainRefusal } from '@/services/transactions/refusals';
import { formatPastTime, formatRecentTime } from '@/utils/dateFormat';
import type { SendOutcome } from './outcome';

const DAY_MS = 24 * 3_600_000;

/** The texts for an outcome, the same on every screen. `subject` is what was sent, in lower case: "swap", "claim". */
export function describeOutcome(
  outcome: SendOutcome,
  subject = 'transaction',
  explain = explainRefusal,
): { title: string; message: string } {
  const { status, summary, sentAt, refusal = '', payer, isEarlier } = outcome;
  const name = subject.replace(/(^|[ -])[a-z]/g, (start) => start.toUpperCase());
  const it = summary ? `${subject} (${summary})` : subject;
  const itThen = sentAt === undefined ? it : `${it} from ${formatPastTime(sentAt)}`;
  switch (status) {
    case 'inEffect':
      return {
        title: 'Nothing to Do',
        message: `Your ${it} is already in effect. Nothing was sent.`,
      };
    case 'overtaken':
      return { title: 'Not Sent', message: describeOvertaken(outcome) };
    case 'refused':
      return { title: `${name} Failed`, message: explain(refusal, payer) };
    case 'expired':
      return {
        title: `${name} Expired`,
        message: `The network did not confirm your ${itThen} in time, and will not do so any more. Nothing was sent.`,
      };
  }
  if (isEarlier) {
    const made = `You made this ${it} ${describeEarlier(outcome)}`;
    return status === 'confirmed'
      ? { title: 'Already Sent', message: `${made} Nothing new was sent.` }
      : { title: 'Not Confirmed Yet', message: `${made} Finish it before you make another.` };
  }
  if (status === 'unknown')
    return { title: 'Not Confirmed Yet', message: describeUnknown(outcome, it) };
  const progress =
    status === 'confirmed' && sentAt !== undefined
      ? 'has gone through'
      : 'has been submitted to the network and will be confirmed shortly';
  return { title: `${name} Sent!`, message: `Your ${itThen} ${progress}.` };
}

function describeOvertaken({ summary, until, refusal }: SendOutcome): string {
  const named = summary ? `one (${summary})` : 'one';
  if (!until)
    return `Another ${named} comes first. Nothing new was sent. Make this one after that, if you still want it.`;
  const end = formatRecentTime(until);
  // Whoever was told that nothing was sent must not read that it can still go through
  return refusal
    ? `An earlier ${named} was refused. Nothing new was sent. Make this one after ${end}, so that only one of them can go through.`
    : `An earlier ${named} can still go through until ${end}. Nothing new was sent. Make this one after that.`;
}

function describeUnknown(
  { refusal, payer, until, isNotRecorded }: SendOutcome,
  it: string,
): string {
  const known = refusal
    ? `The network has not confirmed this ${it}. ${explainNodeMessage(refusal, payer)}`
    : `The network gave no clear answer, so it is not known whether this ${it} was sent.`;
  if (isNotRecorded)
    return `${known} This phone could not make a note of it, so look in the explorer before you send it again.`;
  const limit = until ? ` It can still go through until ${formatRecentTime(until)}.` : '';
  return `${known}${limit} Try again: that finishes this one, and never sends a second.`;
}

/** For example "at 14:03. It has gone through." or "twice within a day, the last time at 14:03. Both have gone through." */
export function describeEarlier(outcome: SendOutcome): string {
  const { status, sentAt = 0, until, count = 1, refusal, payer } = outcome;
  const time = formatPastTime(sentAt);
  const preposition = Date.now() - sentAt < DAY_MS ? 'at' : 'on';
  const then = time.startsWith('yesterday') ? time : `${preposition} ${time}`;
  if (status === 'confirmed') {
    if (count < 2) return `${then}. It has gone through.`;
    const [times, all] = count === 2 ? ['twice', 'Both'] : [`${count} times`, 'All'];
    return `${times} within a day, the last time ${then}. ${all} have gone through.`;
  }
  if (status === 'pending') return `${then}. It is on its way.`;
  if (!until) return `${then}. Whether it has gone through cannot be checked at the moment.`;
  const reason = refusal ? ` ${explainNodeMessage(refusal, payer)}` : '';
  return `${then}. It is not confirmed yet, and can still go through until ${formatRecentTime(until)}.${reason}`;
}
