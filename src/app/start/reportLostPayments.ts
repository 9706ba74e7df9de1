import { showDialog } from '@/platform/dialogs/dialogs';
import { journal } from '@/services/transactions/send/journal';
import { describeOutcome } from '@/services/transactions/send/outcome';
import { transactionHooks } from '@/services/transactions/send/transactionHooks';

/**
 * Tells the user if something that was called sent has not gone through in the end, now or in an earlier run of the app.
 * The history shows it, too.
 */
export async function reportLostPayments(): Promise<void> {
  transactionHooks.reportLoss = ({ transactionId, summary, sentAt }) =>
    new Promise((resolve) => {
      // With its time, as an equal one may have been sent since, and must not be taken for this one
      const { message } = describeOutcome({ transactionId, summary, status: 'expired', sentAt });
      const close = { text: 'OK', onPress: () => resolve() };
      showDialog('Not Sent After All', message, [close], { cancelable: false });
    });
  // Loaded on demand: looking them up needs a large library
  if ((await journal.findUnconfirmed()).length > 0)
    await (await import('@/services/transactions/send/followPayments')).followPayments();
}
