import { showDialog } from '@/platform/dialogs/dialogs';
import { journal } from '@/services/transactions/send/journal';
import { describeOutcome } from '@/services/transactions/send/outcomeTexts';
import { transactionHooks } from '@/services/transactions/send/transactionHooks';

/**
 * Tells the user if something has ended otherwise than they were told, now or in an earlier run of the app: it was called
 * sent and has not gone through in the end, or it was refused and has gone through after all.
 */
export async function reportCorrections(): Promise<void> {
  transactionHooks.reportCorrection = ({ transactionId, summary, status, sentAt }) =>
    new Promise((resolve) => {
      // With its time, as an equal one may have been sent since, and must not be taken for this one
      const { message } = describeOutcome({ transactionId, summary, status, sentAt });
      const title = status === 'confirmed' ? 'Sent After All' : 'Not Sent After All';
      const close = { text: 'OK', onPress: () => resolve() };
      showDialog(title, message, [close], { cancelable: false });
    });
  const followed = [...(await journal.findUnconfirmed()), ...(await journal.findMisreported())];
  // Loaded on demand: looking them up needs a large library
  if (followed.length > 0)
    await (await import('@/services/transactions/send/followPayments')).followPayments();
}
