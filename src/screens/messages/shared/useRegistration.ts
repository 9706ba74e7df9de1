import { useRef, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { useMessagesStore } from '@/stores/messagesStore';
import type { PinPrompt } from './usePinPrompt';

/** Publishes the account's messaging key; `onRegistered` follows a success. */
export function useRegistration(
  address: string | undefined,
  prompt: PinPrompt,
  onRegistered?: (address: string) => void,
) {
  const [isRegistering, setIsRegistering] = useState(false);
  const isBusy = useRef(false); // two fast taps may come between two drawings

  async function register(): Promise<void> {
    if (!address || isBusy.current) return;
    isBusy.current = true;
    setIsRegistering(true);
    try {
      const answer = await prompt.ask();
      if (!answer) return;
      await useMessagesStore.getState().registerMessagingKey(address, answer.pin);
      onRegistered?.(address);
    } catch (error) {
      console.error('[Messaging] Failed to register:', error);
      showDialog('Registration Failed', 'Failed to enable messaging. Please try again.');
    } finally {
      isBusy.current = false;
      setIsRegistering(false);
    }
  }

  return { isRegistering, register };
}
