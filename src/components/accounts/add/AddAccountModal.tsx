import { AccountOptionsSheet } from './AccountOptionsSheet';
import { type AccountActions, accountOptions } from './accountOptions';

export interface AddAccountModalProps extends AccountActions {
  isVisible: boolean;
  onClose: () => void;
  /** For signer phones, which can't use watch accounts. */
  airgapMode?: boolean;
}

/** Offers all ways to add an account to an existing wallet. */
export function AddAccountModal({
  isVisible,
  onClose,
  airgapMode = false,
  onAddWatchAccount,
  ...actions
}: AddAccountModalProps) {
  return (
    <AccountOptionsSheet
      isVisible={isVisible}
      onClose={onClose}
      title="Add Account"
      options={accountOptions({
        ...actions,
        onAddWatchAccount: airgapMode ? undefined : onAddWatchAccount,
      })}
    />
  );
}
