import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { findAccountByAddress } from '@/services/accounts/accountList';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { exportPhrase } from '@/services/secure/keyExport';
import { describeMissingKey } from '@/services/secure/signers';
import { useAuth } from '@/stores/auth/AuthProvider';
import { errorMessage } from '@/utils/errors/errorMessage';

const errorTexts: [part: string, text: string][] = [
  ['not found', 'Account not found. Please select a valid account.'],
  ['not have a recovery phrase', 'This account type does not have a recovery phrase.'],
  ['', 'Failed to retrieve recovery phrase. Please try again.'],
];

/** Reads the phrase after the user has authenticated, which is required each time the screen becomes visible. */
export function useRecoveryPhrase(address: string) {
  const close = useCloseScreen();
  const { biometricEnabled } = useAuth().authState;
  const [phrase, setPhrase] = useState('');
  const [isPinAsked, setIsPinAsked] = useState(false);
  const visitNumber = useRef(0);
  const canShowSecret = useSecretScreen();

  const showErrorAndLeave = (text: string) =>
    showDialog('Error', text, [{ text: 'OK', onPress: close }]);

  async function read(pin?: string): Promise<void> {
    setIsPinAsked(false);
    const startedIn = visitNumber.current;
    const isOpen = () => startedIn === visitNumber.current;
    try {
      const words = await exportPhrase(address, pin);
      if (isOpen()) setPhrase(words);
    } catch (error) {
      console.error('Failed to load mnemonic:', error);
      const message = errorMessage(error);
      if (isOpen()) showErrorAndLeave(errorTexts.find(([part]) => message.includes(part))![1]);
    }
  }

  const start = useEffectEvent(async () => {
    if (!address) {
      showDialog('Error', 'No account selected');
      close();
      return;
    }
    const startedIn = visitNumber.current;
    const account = await findAccountByAddress(address).catch(() => undefined);
    const missing = account && (await describeMissingKey(account));
    if (startedIn !== visitNumber.current) return;
    if (missing) return showErrorAndLeave(missing);
    // If biometrics are enabled, `exportPhrase` asks for them, and the PIN isn't needed
    const needsPin = !biometricEnabled && (await AccountSecureStorage.hasPin().catch(() => true));
    if (startedIn !== visitNumber.current) return;
    if (needsPin) setIsPinAsked(true);
    else await read();
  });

  useEffect(() => {
    if (!canShowSecret) return;
    // eslint-disable-next-line react-hooks/set-state-in-effect -- starts when the screen becomes visible
    void start();
    return () => {
      visitNumber.current += 1;
      setPhrase('');
      setIsPinAsked(false);
    };
  }, [address, canShowSecret]);

  return { phrase, isPinAsked, onPin: read, onPinCancel: close };
}
