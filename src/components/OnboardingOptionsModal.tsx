import { AccountOptionsSheet } from './AccountOptionsSheet';
import { accountOptions } from './accountOptions';

export interface OnboardingOptionsModalProps {
  isVisible: boolean;
  onClose: () => void;
  onCreateAccount: () => void;
  onImportAccount: () => void;
  /** An option without an action isn't offered. */
  onImportQRAccount?: () => void;
  onAddWatchAccount?: () => void;
}

/** The ways to a first account, for a home screen that has none. */
export function OnboardingOptionsModal({
  isVisible,
  onClose,
  onCreateAccount,
  onImportAccount,
  onImportQRAccount,
  onAddWatchAccount,
}: OnboardingOptionsModalProps) {
  const options = accountOptions({
    create: onCreateAccount,
    import: onImportAccount,
    importQR: onImportQRAccount,
    watch: onAddWatchAccount,
  });
  return (
    <AccountOptionsSheet
      isVisible={isVisible}
      onClose={onClose}
      title="Get Started"
      subtitle="Choose how you'd like to set up your Zun Wallet"
      options={options}
      heights={{ least: 0.5, most: 0.7 }}
    />
  );
}
