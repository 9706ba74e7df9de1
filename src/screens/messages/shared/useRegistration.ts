import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { NoteFailure } from '@/services/messaging/sendNote';
import { explainFailure } from '@/services/transactions/explainFailure';
import { useMessagesStore } from '@/stores/messagesStore';
import { findCause, toError } from '@/utils/errors/errorCauses';
import type { PinPrompt } from './usePinPrompt';

/** Registers the account's messaging key on the blockchain, and then calls `onRegistered`. */
export function useRegistration(
  address: string | undefined,
  prompt: PinPrompt,
  onRegistered?: (address: string) => void,
) {
  const { isBusy: isRegistering, run } = useOneAtATime();

  async function register(): Promise<void> {
    if (!address) return;
    try {
      const result = await prompt.ask();
      if (!result) return;
      await useMessagesStore.getState().registerMessagingKey(address, result.pin);
      onRegistered?.(address);
    } catch (error) {
      console.error('[Messaging] Failed to register:', error);
      const reason = explainFailure(toError(error));
      const mayBeSent = findCause(error, NoteFailure)?.isUnclear;
      showDialog(
        mayBeSent ? 'Not Confirmed Yet' : 'Registration Failed',
        reason || 'Failed to enable messaging. Please try again.',
      );
    }
  }

  return { isRegistering, register: () => run(register) };
}
