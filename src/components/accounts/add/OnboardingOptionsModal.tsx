import { AccountOptionsSheet } from './AccountOptionsSheet';
import { type AccountActions, accountOptions } from './accountOptions';

export interface OnboardingOptionsModalProps extends AccountActions {
  isVisible: boolean;
  onClose: () => void;
}

/** Offers the ways to add a first account, for a home screen without accounts. */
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
      // Ledger is only offered during onboarding and in `AddAccountModal`
      options={accountOptions({ ...actions, onImportLedgerAccount: undefined })}
      heights={{ min: 0.5, max: 0.7 }}
    />
  );
}
