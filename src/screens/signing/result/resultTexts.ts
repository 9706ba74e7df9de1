import type { IconName } from '@/components/ui/Icon';
import type { TransactionResultRouteParams } from '@/navigation/routes';
import { describeOutcome, type SendOutcome } from '@/services/transactions/send/outcome';

interface ResultTexts {
  icon: IconName;
  color: 'success' | 'warning' | 'error';
  title: string;
  message: string;
}

const statusIcons: Record<SendOutcome['status'], Pick<ResultTexts, 'icon' | 'color'>> = {
  sent: { icon: 'checkmark-circle', color: 'success' },
  sentEarlier: { icon: 'time', color: 'warning' },
  inEffect: { icon: 'checkmark-circle', color: 'success' },
  unfinished: { icon: 'help-circle', color: 'warning' },
  unknown: { icon: 'help-circle', color: 'warning' },
  expired: { icon: 'close-circle', color: 'error' },
  refused: { icon: 'close-circle', color: 'error' },
};

export function resultTexts({ outcome, errorMessage }: TransactionResultRouteParams): ResultTexts {
  if (outcome) return { ...statusIcons[outcome.status], ...describeOutcome(outcome) };
  return {
    ...statusIcons.refused,
    title: 'Transaction Failed',
    message: errorMessage || 'An error occurred while processing your transaction.',
  };
}
