import { ModalCard } from '@/components/signing/card/ModalCard';
import { PinSheet, PinSheetKeys } from '@/components/signing/transaction/PinSheet';
import { useSignerAuth } from './useSignerAuth';

interface SignerAuthModalProps {
  transactionCount: number;
  /** With the PIN after a PIN, without one after a finger or face. */
  onSuccess: (pin?: string) => void;
  onCancel: () => void;
}

/** Asks whoever holds the signer phone for the right to use its keys. */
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
