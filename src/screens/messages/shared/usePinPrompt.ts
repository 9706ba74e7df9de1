import { useEffect, useRef, useState } from 'react';

import { useStableCallback } from '@/components/hooks/useStableCallback';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { getCachedKeyPair } from '@/services/keyStore/messagingKeys';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useMayRead } from './useMessagingAccount';

/** Nothing after a cancel. Without a PIN in it, the key store asks for a finger or face itself. */
type Answer = { pin?: string } | undefined;

export type PinPrompt = ReturnType<typeof usePinPrompt>;

/** Asks for the PIN before what needs the account's key. `modal` is for the dialog; all who wait share it. */
export function usePinPrompt() {
  const { biometricEnabled } = useAuth().authState;
  const mayRead = useMayRead();
  const [visible, setVisible] = useState(false);
  /** Absent while nobody may be asked. */
  const waiting = useRef<((answer: Answer) => void)[] | undefined>(undefined);

  const answer = useStableCallback((given: Answer) => {
    setVisible(false);
    for (const tell of waiting.current?.splice(0) ?? []) tell(given);
  });

  useEffect(() => {
    if (!mayRead) return;
    waiting.current = [];
    return () => {
      answer(undefined);
      waiting.current = undefined;
    };
  }, [mayRead, answer]);

  async function ask(): Promise<Answer> {
    const needsPin = !biometricEnabled && (await AccountSecureStorage.hasPin().catch(() => true));
    const callers = waiting.current;
    if (!callers) return undefined;
    if (!needsPin) return {};
    setVisible(true);
    return new Promise((resolve) => callers.push(resolve));
  }

  return {
    ask,
    /** Reading takes the account's key only while its messaging pair is not held. */
    askToRead: async (address: string): Promise<Answer> => (getCachedKeyPair(address) ? {} : ask()),
    modal: {
      visible,
      purpose: 'access_private_key',
      biometricEnabled: false,
      onSuccess: (pin?: string) => answer({ pin }),
      onCancel: () => answer(undefined),
    },
  };
}
