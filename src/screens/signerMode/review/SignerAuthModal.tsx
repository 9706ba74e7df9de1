import { ModalCard } from '@/components/signing/card/ModalCard';
import { PinSheet, PinSheetKeys } from '@/components/signing/transaction/PinSheet';
import { useSignerAuth } from './useSignerAuth';

interface SignerAuthModalProps {
  transactionCount: number;
  /** Called with the PIN, or without one after biometric authentication. */
  onSuccess: (pin?: string) => void;
  onCancel: () => void;
}

/** Authenticates the user of the signer phone before it signs. */
export function SignerAuthModal({ transactionCount, onSuccess, onCancel }: SignerAuthModalProps) {
  const { entry, problem } = useSignerAuth(onSuccess);
  return (
    <ModalCard
      atBottom
      onRequestClose={onCancel}
      footer={<PinSheetKeys entry={entry} problem={problem} />}
    >
      <PinSheet
        message={`Sign ${transactionCount} transaction${transactionCount === 1 ? '' : 's'}`}
        onCancel={onCancel}
      />
    </ModalCard>
  );
}
