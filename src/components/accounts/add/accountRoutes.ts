import { useNavigation, type NavigationProp } from '@react-navigation/native';
import { useState } from 'react';
import type { AddAccountModalProps } from './AddAccountModal';
import type { OnboardingOptionsModalProps } from './OnboardingOptionsModal';
import type { AccountActions } from './accountOptions';
import type { RouteParamList } from '@/navigation/routes';

/** The one place that says which ways to an account exist, and where they lead. */
function useRoutes(): Record<'toFirstAccount' | 'toFurtherAccount', AccountActions> {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  return {
    /** These end in the security set-up. */
    toFirstAccount: {
      onCreateAccount: () => navigate('CreateWallet'),
      onImportAccount: () => navigate('MnemonicImport', { isOnboarding: true }),
      onImportLedgerAccount: () => navigate('LedgerAccountImport', { isOnboarding: true }),
      onImportQRAccount: () => navigate('QRAccountImport'),
      onAddWatchAccount: () => navigate('AddWatchAccount', { isOnboarding: true }),
    },
    toFurtherAccount: {
      onCreateAccount: () => navigate('Settings', { screen: 'CreateAccount' }),
      onImportAccount: () => navigate('Settings', { screen: 'MnemonicImport' }),
      onImportLedgerAccount: () => navigate('LedgerAccountImport'),
      onImportQRAccount: () => navigate('QRAccountImport'),
      onAddWatchAccount: () => navigate('Settings', { screen: 'AddWatchAccount' }),
    },
  };
}

export const useFirstAccountRoutes = () => useRoutes().toFirstAccount;

function useVisibility() {
  const [isVisible, setIsVisible] = useState(false);
  return [{ isVisible, onClose: () => setIsVisible(false) }, () => setIsVisible(true)] as const;
}

/** The add-account sheet of a screen in one of the tabs: `<AddAccountModal {...sheet} />`. */
export function useAddAccountSheet(): { sheet: AddAccountModalProps; open: () => void } {
  const [visibility, open] = useVisibility();
  return { sheet: { ...visibility, ...useRoutes().toFurtherAccount }, open };
}

/** The sheet of a wallet without accounts: `<OnboardingOptionsModal {...sheet} />`. */
export function useOnboardingOptionsSheet(): {
  sheet: OnboardingOptionsModalProps;
  open: () => void;
} {
  const [visibility, open] = useVisibility();
  return { sheet: { ...visibility, ...useRoutes().toFirstAccount }, open };
}
