import { showDialog } from '@/platform/dialogs/dialogs';
import { lateOutcomes } from '@/services/transactions/lateOutcomes';
import {
  type Correction,
  findCorrection,
  isPromised,
} from '@/services/transactions/send/journal/corrections';
import { journal } from '@/services/transactions/send/journal/journal';
import { isRekeying, type JournalEntry } from '@/services/transactions/send/journal/journalEntry';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';
import { transactionHooks } from '@/services/transactions/transactionHooks';
import { formatPastTime } from '@/utils/dateFormat';

/**
 * Tells the user if something has ended otherwise than they were told, now or in an earlier run of the app: it was called
 * sent and has not gone through in the end, or it was refused and has gone through after all.
 */
export async function reportCorrections(): Promise<void> {
  transactionHooks.reportCorrection = async (correction) => {
    lateOutcomes.emit('corrected', correction.entry);
    const { title, message } = describeCorrection(correction);
    const signer = await describeNewSigner(correction);
    const text = [message, signer].filter(Boolean).join('\n\n');
    return new Promise((resolve) => {
      const close = { text: 'OK', onPress: () => resolve() };
      showDialog(title, text, [close], { cancelable: false });
    });
  };
  const all = await journal.findAll();
  // Loaded on demand: looking them up needs a large library
  if (all.some((entry) => isPromised(entry) || findCorrection(entry, all)))
    await (await import('@/services/transactions/send/tell/followPayments')).followPayments();
}

function describeCorrection({ entry, instead }: Correction): { title: string; message: string } {
  const { transactionId, summary, status, sentAt } = entry;
  if (instead)
    return {
      title: 'Not Sent After All',
      message: `Your ${subjectOf(entry)} ${nameOf(entry)} has not gone through, as the one ${nameOf(instead)} came first. Make it again if you still want it.`,
    };
  const { message } = describeOutcome({ transactionId, summary, status, sentAt }, subjectOf(entry));
  return { title: status === 'confirmed' ? 'Sent After All' : 'Not Sent After All', message };
}

/** "DUST to carol.zun" and "Savings to Carol" would read as payments. */
const subjectOf = (entry: JournalEntry) =>
  isRekeying(entry) ? 'rekey' : entry.key.startsWith('claim:') ? 'claim' : 'transaction';

/** With its time, as an equal one may have been sent since, and must not be taken for this one. */
const nameOf = ({ summary, sentAt }: JournalEntry) =>
  `${summary ? `(${summary}) ` : ''}from ${formatPastTime(sentAt)}`;

/** Nothing else tells that another key signs for the account by now. */
async function describeNewSigner({ entry, instead }: Correction): Promise<string | undefined> {
  const confirmed = instead ?? entry;
  if (!isRekeying(confirmed) || confirmed.status !== 'confirmed') return undefined;
  const { describeSigner } = await import('@/services/keyLoss/describeSigner');
  return describeSigner(confirmed.address, confirmed.networkId);
}
