import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import type { RouteParamList } from '@/navigation/routes';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';

/** Adds the account of a new recovery phrase to the wallet and opens the home screen. */
export function useNewAccount() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const openSetup = usePhraseSetup('create');
  const { isBusy, run } = useOneAtATime();

  const goHome = () => {
    let root: NavigationProp<ParamListBase> = navigation;
    for (let parent; (parent = root.getParent()); root = parent);
    root.reset({ index: 0, routes: [{ name: 'Main', params: { screen: 'Home' } }] });
  };

  const add = async (mnemonic: string, label: string) => {
    const { importAccount, setActiveAccount } = useWalletStore.getState();
    const { id } = await importAccount({ type: 'standard', label, mnemonic });
    try {
      await setActiveAccount(id);
    } catch (error) {
      // The account was added anyway, and the user can select it at any time
      console.error('Failed to activate the new account:', error);
    }
  };

  return {
    /** Stays true after a success, until the screen closes. */
    isBusy,
    addAccount(mnemonic: string, accountName: string) {
      // No key is stored unless a PIN protects it
      if (!hasPin) return openSetup(mnemonic, accountName);
      return run(async () => {
        try {
          await add(mnemonic, accountName || `Account ${Date.now()}`);
        } catch (error) {
          console.error('Failed to create account:', error);
          showDialog('Error', 'Failed to create new account');
          return false;
        }
        showDialog('Success', 'New account created successfully!', [
          { text: 'OK', onPress: goHome },
        ]);
        return true;
      });
    },
  };
}
