import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { unlessStorageFull } from '@/utils/errors/StorageFull';
import type { RouteParamList } from '@/navigation/routes';
import { openHome, selectNewAccount } from '@/screens/onboarding/showNewAccount';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';

/** Adds the account of a new recovery phrase to the wallet and opens the home screen. */
export function useNewAccount() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const openSetup = usePhraseSetup('create');
  const { isBusy, run } = useOneAtATime();

  return {
    /** Stays true after a success, until the screen closes. */
    isBusy,
    addAccount(mnemonic: string, accountName: string) {
      // No key is stored unless a PIN protects it
      if (!hasPin) return openSetup(mnemonic, accountName);
      return run(async () => {
        try {
          const label = accountName || `Account ${Date.now()}`;
          const { importAccount } = useWalletStore.getState();
          const { id } = await importAccount({ type: 'standard', label, mnemonic });
          await selectNewAccount(id);
        } catch (error) {
          console.error('Failed to create account:', error);
          showDialog('Error', unlessStorageFull(error, 'Failed to create new account'));
          return false;
        }
        showDialog('Success', 'New account created successfully!', [
          { text: 'OK', onPress: () => openHome(navigation) },
        ]);
        return true;
      });
    },
  };
}
