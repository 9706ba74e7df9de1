import { useNavigation } from '@react-navigation/native';
import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { exportPhrase } from '@/services/secure/keyExport';
import { useAuth } from '@/stores/auth/AuthProvider';
import { errorMessage } from '@/utils/errors/errorMessage';

const explanations: [part: string, text: string][] = [
  ['not found', 'Account not found. Please select a valid account.'],
  ['not have a recovery phrase', 'This account type does not have a recovery phrase.'],
  ['', 'Failed to retrieve recovery phrase. Please try again.'],
];

/** Reads an account's phrase once the user has passed, each time anew that the screen comes into view. */
export function useRecoveryPhrase(address: string | undefined) {
  const navigation = useNavigation();
  const { biometricEnabled } = useAuth().authState;
  const [phrase, setPhrase] = useState('');
  const [isPinAsked, setIsPinAsked] = useState(false);
  const visit = useRef(0);
  const mayShow = useSecretScreen();

  const giveUp = (text: string) =>
    showDialog('Error', text, [{ text: 'OK', onPress: () => navigation.goBack() }]);

  async function read(pin?: string): Promise<void> {
    setIsPinAsked(false);
    const { current } = visit;
    const isOpen = () => current === visit.current;
    try {
      const words = await exportPhrase(address!, pin);
      if (isOpen()) setPhrase(words);
    } catch (error) {
      console.error('Failed to load mnemonic:', error);
      const message = errorMessage(error);
      if (isOpen()) giveUp(explanations.find(([part]) => message.includes(part))![1]);
    }
  }

  const start = useEffectEvent(async () => {
    if (!address) {
      showDialog('Error', 'No account selected');
      navigation.goBack();
      return;
    }
    const { current } = visit;
    // A finger or face alone guards the phrase where the user has switched them on
    const needsPin = !biometricEnabled && (await AccountSecureStorage.hasPin().catch(() => true));
    if (current !== visit.current) return;
    if (needsPin) setIsPinAsked(true);
    else await read();
  });

  useEffect(() => {
    if (!mayShow) return;
    // eslint-disable-next-line react-hooks/set-state-in-effect -- reading begins with the screen
    void start();
    return () => {
      visit.current += 1;
      setPhrase('');
      setIsPinAsked(false);
    };
  }, [address, mayShow]);

  return { phrase, isPinAsked, onPin: read, onPinCancel: () => navigation.goBack() };
}
