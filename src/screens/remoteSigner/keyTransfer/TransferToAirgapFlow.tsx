import type { ReactNode } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { AnimatedQRCode } from '@/components/qr/AnimatedQRCode';
import { ExchangeSteps } from '@/components/qr/ExchangeSteps';
import { InlineScanner } from '@/components/qr/InlineScanner';
import { AuthorisationProgress } from '@/components/signing/card/AuthorisationProgress';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { Note } from '@/components/ui/content/Note';
import { FlowModal, flowButton as button } from '@/components/airgap/FlowModal';
import { hasMessages } from '@/services/messaging/storage/messageStorage';
import type { AccountRecord, RemoteSignerAccountRecord } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import { Failure, MovedAccount, type Point, Points, Success } from '@/components/airgap/stepParts';
import { useKeyTransfer } from './useKeyTransfer';

interface TransferToAirgapFlowProps {
  account: AccountRecord;
  onSuccess: (converted: RemoteSignerAccountRecord) => void;
  onCancel: () => void;
}

const points: Point[] = [
  ['qr-code-outline', 'Your private key will be displayed as a QR code'],
  ['scan-outline', 'Scan the QR code with your airgap signer device'],
  ['shield-checkmark-outline', 'Verify the transfer with a signed confirmation'],
  ['trash-outline', 'The private key will be removed from this device'],
];
const instructions = [
  'Open the Zun app on your airgap device',
  'Tap "Import from Wallet"',
  'Scan this QR code',
  'When ready, tap the button below to scan the confirmation',
];
const progressTexts = {
  generating: 'Preparing transfer...',
  verifying: 'Verifying signature...',
  converting: 'Converting account...',
};

/** Moves an account's key to a signer phone, which signs for it from then on. */
export function TransferToAirgapFlow(props: TransferToAirgapFlowProps) {
  const transfer = useKeyTransfer(props.account, props.onSuccess);
  const { step, canShowSecret } = transfer;
  if (!canShowSecret) return null; // Android protects a modal only if screen capture was prevented before it opens
  const [content, buttons] = renderStep(transfer, props);
  return (
    <FlowModal
      title="Transfer to Airgap"
      onClose={props.onCancel}
      canClose={!(step.phase in progressTexts) && step.phase !== 'success'}
      buttons={buttons}
      stacksButtons={step.phase === 'confirm_deletion'}
    >
      {content}
      <UnifiedAuthModal
        visible={step.phase === 'disclaimer' && step.asksForPin === true}
        purpose="access_private_key"
        details={`The private key of ${nameWithAddress(props.account)} will be shown as a QR code.`}
        biometricEnabled={false}
        onSuccess={transfer.release}
        onCancel={() => transfer.goTo({ phase: 'disclaimer' })}
      />
    </FlowModal>
  );
}

/** Messages are decrypted and signed with the account's key, which a signer phone only uses for transactions. */
function MessagesWarning({ address }: { address: string }) {
  const { data } = useDebouncedQuery(address, async () => ({
    hasMail: await hasMessages(address),
  }));
  if (!data?.hasMail) return null;
  return (
    <Note icon="chatbubble-outline" color="warning">
      This account can then send and read no messages. Its recovery phrase brings the key back to
      this phone, and the messages with it.
    </Note>
  );
}

function renderStep(
  { step, goTo, ...transfer }: ReturnType<typeof useKeyTransfer>,
  { account, onCancel }: TransferToAirgapFlowProps,
): [content: ReactNode, buttons?: ReactNode[]] {
  const cancel = button('Cancel', onCancel, 'secondary');
  let content: ReactNode;
  switch (step.phase) {
    case 'disclaimer':
      content = (
        <>
          <AuthorisationProgress icon="warning" title="Transfer Account to Airgap Device" />
          <Note icon="warning" color="warning">
            {
              "For maximum security, we recommend creating a new account on your airgap device while it's in airplane mode. This feature is provided for convenience only."
            }
          </Note>
          <Points points={points} />
          <MessagesWarning address={account.address} />
          <MovedAccount title="Account to Transfer" account={account} />
        </>
      );
      return [content, [button('I Understand, Continue', transfer.begin)]];
    case 'displaying_qr': {
      content = (
        <>
          <Note icon="eye-off" color="error">
            This QR code contains your private key. Keep it private!
          </Note>
          <AnimatedQRCode data={step.code} size={220} label="Private key code" />
          <ExchangeSteps steps={instructions} />
        </>
      );
      const scan = () => goTo({ ...step, phase: 'scanning_response' });
      return [content, [button('Scan Confirmation QR', scan)]];
    }
    case 'scanning_response': {
      content = (
        <InlineScanner
          instructionsText="Scan the confirmation QR from your airgap device"
          onScan={transfer.verify}
          onError={transfer.fail}
        />
      );
      const showCode = () => goTo({ ...step, phase: 'displaying_qr' });
      return [content, [button('Back to QR Code', showCode, 'secondary')]];
    }
    case 'confirm_deletion': {
      content = (
        <>
          <Success
            title="Verification Successful"
            message="Your airgap device has received the account and can sign transactions."
          />
          <Note icon="alert-circle" color="error">
            Proceeding will permanently remove the private key from this device. This cannot be
            undone.
          </Note>
          <MovedAccount title="Account to Transfer" account={account} />
        </>
      );
      const remove = () => transfer.removeKey(step.signerDeviceId);
      return [content, [button('Remove Key and Complete Transfer', remove, 'danger'), cancel]];
    }
    case 'success':
      content = (
        <Success
          title="Transfer Complete"
          message="This account now signs transactions via your airgap device."
        />
      );
      return [content];
    case 'error':
      content = <Failure title="Transfer Failed" error={step.error} />;
      return [content, [cancel, button('Try Again', () => goTo({ phase: 'disclaimer' }))]];
    default:
      content = <AuthorisationProgress title={progressTexts[step.phase]} />;
      return [content];
  }
}
