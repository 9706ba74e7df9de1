import type { ReactNode } from 'react';

import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { ExchangeSteps } from '@/components/qr/ExchangeSteps';
import { InlineScanner } from '@/components/qr/InlineScanner';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { Note } from '@/components/ui/content/Note';
import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { FlowModal, flowButton as button } from './FlowModal';
import { useSignerProof } from './useSignerProof';

interface AirgapVerificationFlowProps {
  targetAccount: Pick<AccountRecord, 'address' | 'label'>;
  networkId: NetworkId;
  onVerificationSuccess: () => void;
  onVerificationFailure: (error: string) => void;
  onCancel: () => void;
}

const steps = [
  'Open your airgap signer app',
  'Scan this QR code',
  'Review and sign the verification transaction',
  'Tap "Scan Signed Response" below',
];

/** Verifies that the signer phone of an account holds its key. */
export function AirgapVerificationFlow(props: AirgapVerificationFlowProps) {
  const { address, label } = props.targetAccount;
  const proof = useSignerProof(address, props.networkId);
  const { phase } = proof.step;
  const [content, buttons] = renderStep(proof, props);
  return (
    <FlowModal
      title="Verify Airgap Signer"
      subtitle={label || formatAddress(address)}
      onClose={props.onCancel}
      onBack={props.onCancel}
      canClose={phase !== 'verifying' && phase !== 'success'}
      buttons={buttons}
    >
      {content}
    </FlowModal>
  );
}

function renderStep(
  { step, ...proof }: ReturnType<typeof useSignerProof>,
  { onVerificationSuccess, onVerificationFailure }: AirgapVerificationFlowProps,
): [content: ReactNode, buttons?: ReactNode[]] {
  let content: ReactNode;
  switch (step.phase) {
    case 'building':
    case 'verifying': {
      const task =
        step.phase === 'building' ? 'Building verification transaction' : 'Verifying signature';
      content = <AuthorisationProgress title={`${task}...`} />;
      return [content];
    }
    case 'displaying_qr':
      content = (
        <>
          <Note icon="information-circle" color="primary">
            Scan this QR code with your airgap signer device to verify it can sign transactions.
          </Note>
          <AnimatedQRCode data={step.code} size={200} label="Verification request" />
          <ExchangeSteps steps={steps} />
        </>
      );
      return [content, [button('Scan Signed Response', proof.scan)]];
    case 'scanning_response':
      content = (
        <InlineScanner
          instructionsText="Scan the signed response QR from your airgap device"
          onScan={proof.verify}
          onError={proof.fail}
        />
      );
      return [content, [button('Back to QR Code', proof.showCode, 'secondary')]];
    case 'success':
      content = (
        <AuthorisationProgress
          isSuccess
          icon="checkmark-circle"
          title="Verification Successful"
          message="The airgap device has been verified."
        />
      );
      return [content, [button('Continue', onVerificationSuccess)]];
    case 'error': {
      const { error } = step;
      content = (
        <AuthorisationProgress
          isFailure
          icon="close-circle"
          title="Verification Failed"
          message={error || 'An unknown error occurred'}
        />
      );
      const cancel = () => onVerificationFailure(error || 'Verification failed');
      return [
        content,
        [button('Cancel', cancel, 'secondary'), button('Try Again', proof.tryAgain)],
      ];
    }
  }
}
