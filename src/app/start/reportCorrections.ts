import { showDialog } from '@/platform/dialogs/dialogs';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import { journal } from '@/services/transactions/send/journal';
import type { JournalEntry, SentTransaction } from '@/services/transactions/send/journalEntry';
import { describeOutcome } from '@/services/transactions/send/outcomeTexts';
import { transactionHooks } from '@/services/transactions/send/transactionHooks';
import { formatRecentTime } from '@/utils/dateFormat';

/**
 * Tells the user if something has ended otherwise than they were told, now or in an earlier run of the app: it was called
 * sent and has not gone through in the end, or it was refused and has gone through after all.
 */
export async function reportCorrections(): Promise<void> {
  transactionHooks.reportCorrection = (entry) => {
    lateOutcomes.emit('corrected', entry);
    return new Promise((resolve) => {
      const { title, message } = describeCorrection(entry);
      const close = { text: 'OK', onPress: () => resolve() };
      showDialog(title, message, [close], { cancelable: false });
    });
  };
  const followed = [...(await journal.findPromised()), ...(await journal.findMisreported())];
  // Loaded on demand: looking them up needs a large library
  if (followed.length > 0)
    await (await import('@/services/transactions/send/followPayments')).followPayments();
}

function describeCorrection(entry: JournalEntry): { title: string; message: string } {
  const { key, transactionId, summary, status, sentAt, alternatives = [] } = entry;
  const isSent = status === 'confirmed';
  const later = alternatives.findLast((other) => other.told === 'sent' && other.sentAt > sentAt);
  if (isSent && later)
    return {
      title: 'Not Sent After All',
      message: `Your transaction ${nameOf(later)} has not gone through, as the one ${nameOf(entry)} came first. Make it again if you still want it.`,
    };
  // "DUST to carol.zun" would read as a payment
  const subject = key.startsWith('claim:') ? 'claim' : undefined;
  const { message } = describeOutcome({ transactionId, summary, status, sentAt }, subject);
  return { title: isSent ? 'Sent After All' : 'Not Sent After All', message };
}

/** With its time, as an equal one may have been sent since, and must not be taken for this one. */
const nameOf = ({ summary, sentAt }: SentTransaction) =>
  `${summary ? `(${summary}) ` : ''}of ${formatRecentTime(sentAt)}`;
