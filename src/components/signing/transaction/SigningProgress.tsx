import { WrongResponseError } from '@/services/signer/protocol';
import { SigningCancelledError } from '@/services/transactions/cancellation';
import type { TransactionAuthState } from '@/services/authorisation/authState';
import type { IconName } from '@/components/ui/Icon';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { SLOW_NETWORK_TEXT } from '@/components/signing/card/useIsSlow';

interface Texts {
  icon?: IconName;
  title: string;
  message: string;
  isFailure?: boolean;
}

const preparingTexts: Texts = {
  title: 'Initializing',
  message: 'Preparing transaction authentication...',
};

const phases: Record<TransactionAuthState['state'], Texts> = {
  idle: preparingTexts,
  authenticating: preparingTexts,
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

const slowTexts: Texts = {
  ...phases.processing,
  message: SLOW_NETWORK_TEXT,
};

const wrongCodeTexts: Texts = {
  icon: 'alert-circle',
  title: 'Wrong QR Code',
  message:
    'The signed QR code you scanned does not match the transaction you sent for signing. Please scan the correct response from your signer device.',
  isFailure: true,
};

interface SigningProgressProps {
  state: TransactionAuthState;
  isSlow: boolean;
}

export function SigningProgress({ state: { state, error }, isSlow }: SigningProgressProps) {
  // After any other failure, the page says what has happened. The modal closes at once, but screen readers would still say
  // what it shows until then
  const isRejected = error instanceof SigningCancelledError;
  const phase = state === 'error' && !isRejected ? 'processing' : state;
  const texts = phase === 'processing' && isSlow ? slowTexts : phases[phase];
  return (
    <AuthorisationProgress {...(error instanceof WrongResponseError ? wrongCodeTexts : texts)} />
  );
}
