import { useNavigation, type NavigationProp } from '@react-navigation/native';
import { useState } from 'react';
import type { AddAccountModalProps } from './AddAccountModal';
import type { OnboardingOptionsModalProps } from './OnboardingOptionsModal';
import type { AccountActions } from './accountOptions';
import type { RouteParamList } from '@/navigation/routes';

/** The one place that says which ways to an account exist, and where they lead. */
function useRoutes(): Record<'firstAccount' | 'additionalAccount', AccountActions> {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  return {
    /** These end in the security set-up. */
    firstAccount: {
      onCreateAccount: () => navigate('CreateWallet'),
      onImportAccount: () => navigate('MnemonicImport', { isOnboarding: true }),
      onImportLedgerAccount: () => navigate('LedgerAccountImport', { isOnboarding: true }),
      onImportQRAccount: () => navigate('QRAccountImport'),
      onAddWatchAccount: () => navigate('AddWatchAccount', { isOnboarding: true }),
    },
    additionalAccount: {
      onCreateAccount: () => navigate('Settings', { screen: 'CreateAccount' }),
      onImportAccount: () => navigate('Settings', { screen: 'MnemonicImport' }),
      onImportLedgerAccount: () => navigate('LedgerAccountImport'),
      onImportQRAccount: () => navigate('QRAccountImport'),
      onAddWatchAccount: () => navigate('Settings', { screen: 'AddWatchAccount' }),
    },
  };
}

export const useFirstAccountRoutes = () => useRoutes().firstAccount;

function useVisibility() {
  const [isVisible, setIsVisible] = useState(false);
  return [{ isVisible, onClose: () => setIsVisible(false) }, () => setIsVisible(true)] as const;
}

/** The add-account sheet of a screen in one of the tabs: `<AddAccountModal {...sheet} />`. */
export function useAddAccountSheet(): { sheet: AddAccountModalProps; open: () => void } {
  const [visibility, open] = useVisibility();
  return { sheet: { ...visibility, ...useRoutes().additionalAccount }, open };
}

/** The sheet of a wallet without accounts: `<OnboardingOptionsModal {...sheet} />`. */
export function useOnboardingOptionsSheet(): {
  sheet: OnboardingOptionsModalProps;
  open: () => void;
} {
  const [visibility, open] = useVisibility();
  return { sheet: { ...visibility, ...useRoutes().firstAccount }, open };
}
