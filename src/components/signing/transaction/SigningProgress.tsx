import type { TransactionAuthState } from '@/services/authorisation/authState';
import type { IconName } from '@/components/ui/Icon';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';

interface Texts {
  icon?: IconName;
  title: string;
  message: string;
  isFailure?: boolean;
}

const preparing: Texts = {
  title: 'Initializing',
  message: 'Preparing transaction authentication...',
};

const phases: Record<TransactionAuthState['state'], Texts> = {
  idle: preparing,
  authenticating: preparing,
  signing: {
    title: 'Signing Transaction',
    message: 'Please wait while your transaction is being signed...',
  },
  processing: {
    title: 'Processing Transaction',
    message: 'Please wait while your transaction is being processed...',
  },
  completed: {
    icon: 'checkmark-circle',
    title: 'Transaction Complete',
    message: 'Your transaction has been successfully processed.',
  },
  error: {
    icon: 'close-circle',
    title: 'Transaction Cancelled',
    message: 'You rejected this transaction on your Ledger device.',
    isFailure: true,
  },
};

export const SigningProgress = ({ state }: { state: TransactionAuthState }) => (
  <AuthorisationProgress {...phases[state.state]} />
);
