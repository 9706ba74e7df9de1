import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { useMessagesStore } from '@/stores/messagesStore';
import { toError } from '@/utils/errors/errorCauses';
import type { PinPrompt } from './usePinPrompt';

/** Publishes the account's messaging key; `onRegistered` follows a success. */
export function useRegistration(
  address: string | undefined,
  prompt: PinPrompt,
  onRegistered?: (address: string) => void,
) {
  const { isBusy: isRegistering, run } = useOneAtATime();

  async function register(): Promise<void> {
    if (!address) return;
    try {
      const answer = await prompt.ask();
      if (!answer) return;
      await useMessagesStore.getState().registerMessagingKey(address, answer.pin);
      onRegistered?.(address);
    } catch (error) {
      console.error('[Messaging] Failed to register:', error);
      const reason = explainFailure(toError(error));
      showDialog('Registration Failed', reason || 'Failed to enable messaging. Please try again.');
    }
  }

  return { isRegistering, register: () => run(register) };
}
