import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';

import { Footer } from '@/components/shell/Footer';
import { useLeave } from '@/components/shell/useLeave';
import { showOutcome } from '@/components/signing/outcome/showOutcome';
import { RiskNote } from '@/components/signing/review/RiskNote';
import { UnifiedTransactionAuthModal } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import { useTransactionAuthController } from '@/components/signing/transaction/useTransactionAuthController';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { showDialog } from '@/platform/dialogs/dialogs';
import { LinkPage } from '@/screens/links/LinkPage';
import { costly, usualFee } from '@/services/transactions/review/batchRisks';
import { describeOutcome, wasSent } from '@/services/transactions/send/outcome';
import type { SigningRequest, SigningResult } from '@/services/transactions/types';
import { writeFee } from './requests';

interface ConfirmationPageProps {
  title: string;
  /** On the button. */
  action: string;
  modal: { title: string; message: string };
  /** What the link wants to pay the network. */
  fee: { baseUnits?: number; token: string };
  /** Absent while no account of the wallet is the sender. Gives nothing once it has told the user why. */
  prepare?: () => SigningRequest | undefined;
  describeSuccess: (transactionId: string) => string;
  children: ReactNode;
}

/** Shows one transaction that a link asks for, and leads through its signing to its outcome. */
export function ConfirmationPage(props: ConfirmationPageProps) {
  const { title, action, modal, fee, prepare, describeSuccess, children } = props;
  const navigation = useNavigation();
  const controller = useTransactionAuthController();
  const [request, setRequest] = useState<SigningRequest | null>(null);
  const [failure, setFailure] = useState<string>();
  // A form that has done its work must not do it again, should it ever come to light from beneath another screen
  const [isDone, setIsDone] = useState(false);
  const leave = useLeave();

  function complete(_: boolean, { outcome, error }: SigningResult) {
    setRequest(null);
    if (!outcome) {
      setFailure(error?.message || 'Transaction failed');
      showDialog('Transaction Failed', error?.message || 'Failed to submit transaction');
      return;
    }
    const again = () => navigation.isFocused() && setRequest(request);
    setIsDone(wasSent(outcome));
    setFailure(wasSent(outcome) ? undefined : describeOutcome(outcome).message);
    showOutcome(outcome, {
      success: { title: 'Success', message: describeSuccess(outcome.transactionId) },
      needsConfirmation: true,
      onClose: wasSent(outcome) ? leave : undefined,
      onRetry: again,
      onSendAgain: again,
    });
  }

  const banner = failure && (
    <Note icon="alert-circle" color="error">
      {failure}
    </Note>
  );
  const footer = (
    <Footer notice={banner}>
      <GlassButton
        fullWidth
        size="lg"
        variant="secondary"
        label={isDone ? 'Close' : 'Cancel'}
        onPress={leave}
      />
      <GlassButton
        fullWidth
        size="lg"
        label={action}
        disabled={!prepare || isDone}
        onPress={() => setRequest(request ?? prepare?.() ?? null)}
      />
    </Footer>
  );
  const { baseUnits = 0, token } = fee;
  return (
    <>
      <LinkPage title={title} footer={footer}>
        {/* First of all: a link can push its fee out of sight with a long list of arguments */}
        {baseUnits > usualFee(1) && <RiskNote {...costly} amount={writeFee(baseUnits, token)} />}
        {children}
      </LinkPage>
      <UnifiedTransactionAuthModal
        {...modal}
        visible={request !== null}
        controller={controller}
        request={request}
        onComplete={complete}
        onCancel={() => setRequest(null)}
      />
    </>
  );
}
