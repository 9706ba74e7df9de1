import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Keyboard } from 'react-native';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { openOnTabRoot } from '@/components/shell/openOnTabRoot';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountExistsError, InvalidMnemonicError } from '@/services/model/errors';
import { ownAccount } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { accountName } from '@/services/network/names/accountName';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { BIP39Utils } from '@/utils/codecs/BIP39Utils';
import type { RouteParamList } from '@/navigation/routes';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';
import type { PhraseSlots } from './phraseSlots';

export const checksumAdvice =
  "All words are in the word list, but they don't belong together. At least one is another word, or stands in another place: compare them one by one with your backup.";

/** Imports the account of the entered phrase, or opens the security setup if there is no PIN yet. */
export function useMnemonicImport(isOnboarding: boolean) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const openSetup = usePhraseSetup('mnemonic');
  const { isBusy: isImporting, run } = useOneAtATime();
  const [rejectedSlots, setRejectedSlots] = useState<PhraseSlots>();

  const importOrSetUp = async (slots: PhraseSlots, accountName: string, clear: () => void) => {
    const mnemonic = BIP39Utils.getMnemonicFromWords(slots);
    // Checked before the security setup opens, because the user can't correct the words there
    if (!MultiAccountWalletService.validateMnemonic(mnemonic)) throw new InvalidMnemonicError();
    if (!(await confirmKeyReturns(mnemonic))) return;
    if (isOnboarding || !hasPin) return openSetup(mnemonic, accountName);
    await useWalletStore.getState().importAccount({
      type: 'standard',
      mnemonic,
      label: accountName,
      defaultLabel: `Imported Account ${new Date().toLocaleDateString()}`,
    });
    Keyboard.dismiss();
    clear();
    if (navigation.isFocused()) {
      const tabs = navigation.getParent<NavigationProp<RouteParamList>>();
      if (navigation.canGoBack()) navigation.goBack();
      if (tabs) openOnTabRoot(tabs, 'Settings', 'SettingsMain');
    }
    showDialog('Success', 'Account imported successfully!');
  };

  const importPhrase = async (slots: PhraseSlots, accountName: string, clear: () => void) => {
    if (!BIP39Utils.validateMnemonicWords(slots)) {
      showDialog('Invalid Mnemonic', 'Please ensure all 25 words are valid BIP39 words.');
      return;
    }
    try {
      await importOrSetUp(slots, accountName.trim(), clear);
    } catch (error) {
      console.error('Failed to import account:', error);
      const message = error instanceof Error && error.message;
      const isChecksumError = error instanceof InvalidMnemonicError;
      if (isChecksumError) setRejectedSlots(slots);
      const advice = isChecksumError
        ? checksumAdvice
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
    /** Whether these words were rejected because their checksum is wrong. */
    hasWrongChecksum: (slots: PhraseSlots) => slots === rejectedSlots,
    importPhrase: (...words: Parameters<typeof importPhrase>) => run(() => importPhrase(...words)),
  };
}

/** Asks before the key of a signer phone is stored on this phone. */
async function confirmKeyReturns(mnemonic: string): Promise<boolean> {
  const { address } = MultiAccountWalletService.importFromMnemonic(mnemonic);
  const known = await MultiAccountWalletService.findAccountByAddress(address);
  if (!known || ownAccount(known).type !== AccountType.REMOTE_SIGNER) return true;
  return new Promise((resolve) =>
    showDialog(
      'Key on a Signer Phone',
      `The key of ${accountName(known)} is on a signer phone, which is never online. If you import it, it is on this phone too.`,
      [
        { text: 'Cancel', style: 'cancel', onPress: () => resolve(false) },
        { text: 'Import', onPress: () => resolve(true) },
      ],
      { cancelable: false },
    ),
  );
}
