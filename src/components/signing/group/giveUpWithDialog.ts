import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { showDialog } from '@/platform/dialogs/dialogs';
import { secondsOf } from '@/services/network/roundTime';
import { explainFailure } from '@/services/transactions/explainFailure';
import { giveUpGroup, type GroupOwner } from '@/services/transactions/send/signedGroups';
import { toError } from '@/utils/errors/errorCauses';

/** Returns true if the earlier group no longer blocks a new one. A dialog explains the result in any case. */
export async function giveUpWithDialog(
  subject: GroupOwner['purpose'],
  transactionId: string,
): Promise<boolean> {
  try {
    const result = await giveUpGroup(transactionId);
    if (typeof result === 'object') {
      showOutcome(result, { subject });
      return true;
    }
    if (result === 0) {
      showDialog(
        'Given Up',
        `This ${subject} can no longer be sent. Whether it went through before is not known: look at your balance before you start another.`,
      );
      return true;
    }
    const minutes = Math.ceil(secondsOf(result) / 60);
    showDialog(
      'Not Yet',
      `This ${subject} may have been sent, and can still go through for about ${minutes} minute${minutes > 1 ? 's' : ''}. You can give it up after that.`,
    );
  } catch (error) {
    showDialog('Not Given Up', explainFailure(toError(error)));
  }
  return false;
}
