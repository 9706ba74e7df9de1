import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountExistsError, InvalidMnemonicError } from '@/services/model/errors';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { BIP39Utils } from '@/utils/codecs/BIP39Utils';
import type { RouteParamList } from '@/navigation/routes';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';
import type { PhraseSlots } from './phraseSlots';

export const refusalAdvice =
  "All words are in the word list, but they don't belong together. At least one is another word, or stands in another place: compare them one by one with your backup.";

/** Takes the typed phrase into the wallet, or to the security set-up where no PIN protects it yet. */
export function useMnemonicImport(isOnboarding: boolean) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const openSetup = usePhraseSetup('mnemonic');
  const { isBusy: isImporting, run } = useOneAtATime();
  const [refused, setRefused] = useState<PhraseSlots>();

  const bringIn = async (slots: PhraseSlots, accountName: string, clear: () => void) => {
    const mnemonic = BIP39Utils.getMnemonicFromWords(slots);
    // Before the PIN is chosen: the set-up has no way to correct a word
    if (!MultiAccountWalletService.validateMnemonic(mnemonic)) throw new InvalidMnemonicError();
    if (isOnboarding || !hasPin) return openSetup(mnemonic, accountName);
    const label = accountName || `Imported Account ${new Date().toLocaleDateString()}`;
    await useWalletStore.getState().importAccount({ type: 'standard', mnemonic, label });
    Keyboard.dismiss();
    clear();
    const tabs = navigation.getParent<NavigationProp<RouteParamList>>();
    if (navigation.canGoBack()) navigation.goBack();
    tabs?.navigate('Settings', { screen: 'SettingsMain' });
    showDialog('Success', 'Account imported successfully!');
  };

  const importPhrase = async (slots: PhraseSlots, accountName: string, clear: () => void) => {
    if (!BIP39Utils.validateMnemonicWords(slots)) {
      showDialog('Invalid Mnemonic', 'Please ensure all 25 words are valid BIP39 words.');
      return;
    }
    try {
      await bringIn(slots, accountName.trim(), clear);
    } catch (error) {
      console.error('Failed to import account:', error);
      const message = error instanceof Error && error.message;
      const isRefusal = error instanceof InvalidMnemonicError;
      if (isRefusal) setRefused(slots);
      const advice = isRefusal
        ? refusalAdvice
        : error instanceof AccountExistsError && error.advice;
      showDialog(
        'Import Failed',
        advice
          ? `${message}\n\n${advice}`
          : message || 'Failed to import account. Please try again.',
      );
    }
  };

  return {
    isImporting,
    /** These very words were refused: all of them are in the list, but they aren't a phrase. */
    isRefused: (slots: PhraseSlots) => slots === refused,
    importPhrase: (...words: Parameters<typeof importPhrase>) => run(() => importPhrase(...words)),
  };
}
