import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { PinPrompt } from '@/screens/messages/shared/usePinPrompt';
import type { ChatMessage } from '@/services/messaging/types';
import { MESSAGE_FEE_MICRO } from '@/services/model/messagingConstants';
import { explainFailure } from '@/services/transactions/explainFailure';
import { useMessagesStore } from '@/stores/messagesStore';

/** Sends messages, and retries failed ones. The store records the outcome, even if the chat was closed meanwhile. */
export function useMessageDelivery(owner: string | undefined, friend: string, prompt: PinPrompt) {
  const { isBusy: isSending, run } = useOneAtATime();

  async function deliver(sender: string, id: string): Promise<void> {
    const { deliverMessage, updateMessageStatus } = useMessagesStore.getState();
    const result = await prompt.ask();
    if (result) await deliverMessage(sender, id, result.pin);
    else await updateMessageStatus(sender, id, 'failed');
  }

  /** Rejects only if the message could not be stored. A stored one that fails to send can be retried. */
  async function send(content: string): Promise<void> {
    if (!owner) {
      showDialog('Error', 'No active account');
      throw new Error('No active account');
    }
    const timestamp = Date.now();
    const id = `pending-${timestamp}`;
    const sentMessage = { direction: 'sent', status: 'pending', fee: MESSAGE_FEE_MICRO } as const;
    try {
      const message = { ...sentMessage, id, threadId: friend, content, timestamp };
      await useMessagesStore.getState().addPendingMessage(owner, message);
      await deliver(owner, id).catch(showFailure);
    } catch (error) {
      showFailure(error);
      throw error;
    }
  }

  const retry = useStableCallback(async ({ id }: ChatMessage) => {
    if (!owner) return;
    try {
      await useMessagesStore.getState().updateMessageStatus(owner, id, 'pending');
      await deliver(owner, id);
    } catch (error) {
      console.warn('[Chat] Failed to send a message again:', error);
    }
  });

  return { isSending, send: (content: string) => run(() => send(content)), retry };
}

function showFailure(error: unknown): void {
  const reason = error instanceof Error ? explainFailure(error) : '';
  showDialog(
    'Message Failed',
    reason || 'Failed to send message. Tap the retry button to try again.',
  );
}
