import type { TransactionAuthController } from '../../services/transactions/TransactionAuthController';
import type { SigningRequest, SigningResult } from '../../services/transactions/types';

export interface UnifiedTransactionAuthModalProps {
  visible: boolean;
  controller: TransactionAuthController;
  request: SigningRequest | null;
  /** Called once per flow; a failure's payload is `{ error }`. */
  onComplete: (success: boolean, payload: SigningResult | { error: Error }) => void;
  /** The user closed the modal, and nothing was sent. */
  onCancel: () => void;
  title?: string;
  message?: string;
}

export function UnifiedTransactionAuthModal(props: UnifiedTransactionAuthModalProps) {
  return null;
}
