import { showDialog } from '@/platform/dialogs/dialogs';
import { secondsOf } from '@/services/network/roundTime';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { abandonEarlierGroup, type GroupOwner } from '@/services/transactions/send/signedGroups';
import { toError } from '@/utils/errors/errorCauses';

/** Returns true if the earlier group no longer blocks a new one. A dialog explains the result in any case. */
export async function abandonPendingGroup(
  owner: GroupOwner,
  transactionId: string,
): Promise<boolean> {
  const { purpose } = owner;
  try {
    const rounds = await abandonEarlierGroup(owner, transactionId);
    if (rounds === 0) {
      showDialog(
        'Given Up',
        `This ${purpose} will not be sent any more. Whether it went through before is not known: look at your balance before you start another.`,
      );
      return true;
    }
    const minutes = Math.ceil(secondsOf(rounds) / 60);
    showDialog(
      'Not Yet',
      `This ${purpose} may have been sent, and can still go through for about ${minutes} minute${minutes > 1 ? 's' : ''}. You can give it up after that.`,
    );
  } catch (error) {
    showDialog('Not Given Up', explainFailure(toError(error)));
  }
  return false;
}
