import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import type { RouteParamList } from '@/navigation/routes';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';

/** Adds the account of a new phrase to the wallet and goes home. */
export function useNewAccount() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const openSetup = usePhraseSetup('create');
  const isRunning = useRef(false);
  const [stage, setStage] = useState<'waiting' | 'adding' | 'added'>('waiting');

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
      // The account is in the wallet all the same, where it can be chosen at any time
      console.error('Failed to activate the new account:', error);
    }
  };

  return {
    stage,
    async addAccount(mnemonic: string, accountName: string) {
      // No key is stored unless a PIN protects it
      if (!hasPin) return openSetup(mnemonic, accountName);
      if (isRunning.current) return;
      isRunning.current = true;
      setStage('adding');
      try {
        await add(mnemonic, accountName || `Account ${Date.now()}`);
        setStage('added');
        showDialog('Success', 'New account created successfully!', [
          { text: 'OK', onPress: goHome },
        ]);
      } catch (error) {
        console.error('Failed to create account:', error);
        showDialog('Error', 'Failed to create new account');
        setStage('waiting');
        isRunning.current = false;
      }
    },
  };
}
