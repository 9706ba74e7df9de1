import type { IconName } from '@/components/ui/Icon';
import type { TransactionResultRouteParams } from '@/navigation/routes';
import { hasFailed, isUnclear, type SendOutcome } from '@/services/transactions/send/tell/outcome';
import { describeOutcome } from '@/services/transactions/send/tell/outcomeTexts';

interface Status {
  icon: IconName;
  color: 'success' | 'warning' | 'error';
}

const FAILED: Status = { icon: 'close-circle', color: 'error' };

function statusOf(outcome: SendOutcome): Status {
  if (hasFailed(outcome)) return FAILED;
  if (isUnclear(outcome)) return { icon: 'help-circle', color: 'warning' };
  return outcome.isEarlier
    ? { icon: 'time', color: 'warning' }
    : { icon: 'checkmark-circle', color: 'success' };
}

export function resultTexts({ outcome, errorMessage }: TransactionResultRouteParams) {
  if (!outcome)
    return {
      ...FAILED,
      title: 'Transaction Failed',
      message: errorMessage || 'An error occurred while processing your transaction.',
    };
  // The details below the message say what was sent, and to whom
  return { ...statusOf(outcome), ...describeOutcome({ ...outcome, summary: undefined }) };
}
