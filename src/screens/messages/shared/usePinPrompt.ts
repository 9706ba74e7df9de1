import { useEffect, useRef, useState } from 'react';

import { useStableCallback } from '@/components/hooks/useStableCallback';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { getCachedKeyPair } from '@/services/keyStore/messagingKeys';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useIsMessagingActive } from './useMessagingAccount';

/** Undefined if the user has cancelled. Without a PIN, the key store shows the biometric prompt itself. */
type PinResult = { pin?: string } | undefined;

export type PinPrompt = ReturnType<typeof usePinPrompt>;

/** Asks for the PIN before the account's key is used. `modal` has the props of the dialog, which all callers share. */
export function usePinPrompt() {
  const { biometricEnabled } = useAuth().authState;
  const isActive = useIsMessagingActive();
  const [visible, setVisible] = useState(false);
  /** Resolves the promises of all callers. Undefined while the prompt must not be shown. */
  const pendingCallers = useRef<((result: PinResult) => void)[] | undefined>(undefined);

  const close = useStableCallback((result: PinResult) => {
    setVisible(false);
    for (const resolve of pendingCallers.current?.splice(0) ?? []) resolve(result);
  });

  useEffect(() => {
    if (!isActive) return;
    pendingCallers.current = [];
    return () => {
      close(undefined);
      pendingCallers.current = undefined;
    };
  }, [isActive, close]);

  async function ask(): Promise<PinResult> {
    const needsPin = !biometricEnabled && (await AccountSecureStorage.hasPin().catch(() => true));
    const callers = pendingCallers.current;
    if (!callers) return undefined;
    if (!needsPin) return {};
    setVisible(true);
    return new Promise((resolve) => callers.push(resolve));
  }

  return {
    ask,
    /** For reading messages, which needs the account's key only if its messaging keys are not cached. */
    askIfNeeded: async (address: string): Promise<PinResult> =>
      getCachedKeyPair(address) ? {} : ask(),
    modal: {
      visible,
      purpose: 'access_private_key',
      details: 'Your messages are encrypted with the key of this account.',
      biometricEnabled: false,
      onSuccess: (pin?: string) => close({ pin }),
      onCancel: () => close(undefined),
    },
  };
}
