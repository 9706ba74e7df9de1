import { AccountOptionsSheet } from './AccountOptionsSheet';
import { type AccountActions, accountOptions } from './accountOptions';

export interface OnboardingOptionsModalProps extends AccountActions {
  isVisible: boolean;
  onClose: () => void;
}

/** The ways to a first account, for a home screen that has none. */
export function OnboardingOptionsModal({
  isVisible,
  onClose,
  ...actions
}: OnboardingOptionsModalProps) {
  return (
    <AccountOptionsSheet
      isVisible={isVisible}
      onClose={onClose}
      title="Get Started"
      subtitle="Choose how you'd like to set up your Zun Wallet"
      // A Ledger is offered on the first-run screen and in the add-account sheet
      options={accountOptions({ ...actions, onImportLedgerAccount: undefined })}
      heights={{ min: 0.5, max: 0.7 }}
    />
  );
}
