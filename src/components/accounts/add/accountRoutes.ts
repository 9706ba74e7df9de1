/*
 * Connects the options for adding an account with the navigator, and holds the open state of the
 * sheet that lists them. `useRoutes` has two sets of actions, one for a wallet's first account and
 * one for further accounts. The two sheet hooks each combine one set with the state from
 * `useSheetState`, so a screen only spreads `sheet` into its modal and calls `open`. All exported
 * hooks need a navigation context around the component.
 */
import { useNavigation, type NavigationProp } from '@react-navigation/native';
import { useState } from 'react';
import type { AddAccountModalProps } from './AddAccountModal';
import type { OnboardingOptionsModalProps } from './OnboardingOptionsModal';
import type { AccountActions } from './accountOptions';
import type { RouteParamList } from '@/navigation/routes';

/** The screens behind all options for adding an account. */
function useRoutes(): Record<'firstAccount' | 'additionalAccount', AccountActions> {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  return {
    /** These screens continue with the security setup. */
    firstAccount: {
      onCreateAccount: () => navigate('CreateWallet'),
      onImportAccount: () => navigate('MnemonicImport', { isOnboarding: true }),
      onImportLedgerAccount: () => navigate('LedgerAccountImport', { isOnboarding: true }),
      onImportQRAccount: () => navigate('QRAccountImport'),
      onAddWatchAccount: () => navigate('AddWatchAccount', { isOnboarding: true }),
    },
    additionalAccount: {
      // Names a screen inside the nested `Settings` navigator. The first set opens
      // `MnemonicImport` and `AddWatchAccount` directly instead, with `isOnboarding`.
      onCreateAccount: () => navigate('Settings', { screen: 'CreateAccount' }),
      onImportAccount: () => navigate('Settings', { screen: 'MnemonicImport' }),
      onImportLedgerAccount: () => navigate('LedgerAccountImport'),
      onImportQRAccount: () => navigate('QRAccountImport'),
      onAddWatchAccount: () => navigate('Settings', { screen: 'AddWatchAccount' }),
    },
  };
}

export const useFirstAccountRoutes = () => useRoutes().firstAccount;

function useSheetState() {
  // Belongs to the component that calls the hook, so two screens using it open and close their
  // sheets independently.
  const [isVisible, setIsVisible] = useState(false);
  return [{ isVisible, onClose: () => setIsVisible(false) }, () => setIsVisible(true)] as const;
}

/** For screens in a tab: `<AddAccountModal {...sheet} />`. */
export function useAddAccountSheet(): { sheet: AddAccountModalProps; open: () => void } {
  const [state, open] = useSheetState();
  return { sheet: { ...state, ...useRoutes().additionalAccount }, open };
}

/** For a wallet without accounts: `<OnboardingOptionsModal {...sheet} />`. */
export function useOnboardingOptionsSheet(): {
  sheet: OnboardingOptionsModalProps;
  open: () => void;
} {
  const [state, open] = useSheetState();
  return { sheet: { ...state, ...useRoutes().firstAccount }, open };
}
