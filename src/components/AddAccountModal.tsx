import { AccountOptionsSheet } from './AccountOptionsSheet';
import { accountOptions } from './accountOptions';

export interface AddAccountModalProps {
  isVisible: boolean;
  onClose: () => void;
  onCreateAccount: () => void;
  onImportAccount: () => void;
  /** An option without an action isn't offered. */
  onImportQRAccount?: () => void;
  onAddWatchAccount?: () => void;
  onImportLedgerAccount?: () => void;
  /** On a signer phone, which has no use for accounts without a key. */
  airgapMode?: boolean;
}

/** The ways to add an account to an existing wallet. */
export function AddAccountModal({
  isVisible,
  onClose,
  onCreateAccount,
  onImportAccount,
  onImportQRAccount,
  onAddWatchAccount,
  onImportLedgerAccount,
  airgapMode = false,
}: AddAccountModalProps) {
  const options = accountOptions({
    create: onCreateAccount,
    import: onImportAccount,
    ledger: onImportLedgerAccount,
    importQR: onImportQRAccount,
    watch: airgapMode ? undefined : onAddWatchAccount,
  });
  return (
    <AccountOptionsSheet
      isVisible={isVisible}
      onClose={onClose}
      title="Add Account"
      options={options}
    />
  );
}
