import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { getFromClipboard } from '@/platform/sharing/copyToClipboard';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { isValidAddress } from '@/utils/codecs/address';
import { readEntered } from '@/utils/readEntered';
import type { RouteParamList } from '@/navigation/routes';
import { openHome, selectNewAccount } from '@/screens/onboarding/showNewAccount';

/** The form for a watch account, and how it is added. */
export function useWatchAccount(isFirstRun: boolean) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const [text, setText] = useState('');
  const [label, setLabel] = useState('');
  const [notes, setNotes] = useState('');
  const { isBusy, run } = useOneAtATime();
  const address = readEntered(text);
  const isValid = isValidAddress(address);

  const openSecuritySetup = () => {
    const account = {
      id: `watch-${Date.now()}`,
      type: 'watch' as const,
      address,
      name: label,
      notes: notes.trim() || undefined,
      isValid: true,
      isDuplicate: false,
    };
    navigation.navigate('SecuritySetup', { accounts: [account], source: 'watch' });
  };

  const add = async () => {
    try {
      const { id } = await useWalletStore.getState().addWatchAccount({
        type: 'watch',
        address,
        label: label.trim() || undefined,
        notes: notes.trim() || undefined,
      });
      await selectNewAccount(id);
      showDialog('Success', 'Watch account added successfully!', [
        { text: 'OK', onPress: () => openHome(navigation) },
      ]);
    } catch (error) {
      console.error('Failed to add watch account:', error);
      const message = error instanceof Error && error.message;
      showDialog('Error', message || 'Failed to add watch account');
    }
  };

  return {
    text,
    setText,
    label,
    setLabel,
    notes,
    setNotes,
    isValid,
    isBusy,
    /** A first account without a PIN is added by the security setup, after the user has chosen the PIN. */
    add: isFirstRun && !hasPin ? openSecuritySetup : () => run(add),
    async paste() {
      const pasted = readEntered(await getFromClipboard());
      if (isValidAddress(pasted)) setText(pasted);
      else showDialog('Error', 'Clipboard does not contain a valid Algorand address');
    },
  };
}
