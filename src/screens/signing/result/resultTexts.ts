import type { IconName } from '@/components/ui/Icon';
import type { TransactionResultRouteParams } from '@/navigation/routes';

interface ResultTexts {
  icon: IconName;
  color: 'success' | 'warning' | 'error';
  title: string;
  message: string;
}

/** The same words for what was sent, what was not, and what nobody knows. */
export function resultTexts(result: TransactionResultRouteParams): ResultTexts {
  const { isSuccess, isOutcomeUnknown, errorMessage } = result;
  if (isSuccess) {
    return {
      icon: 'checkmark-circle',
      color: 'success',
      title: 'Transaction Sent!',
      message: 'Your transaction has been submitted to the network and will be confirmed shortly.',
    };
  }
  if (isOutcomeUnknown) {
    return {
      icon: 'help-circle',
      color: 'warning',
      title: 'Not Confirmed Yet',
      message: errorMessage ?? 'It is not known whether your transaction was sent.',
    };
  }
  return {
    icon: 'close-circle',
    color: 'error',
    title: 'Transaction Failed',
    message: errorMessage || 'An error occurred while processing your transaction.',
  };
}
