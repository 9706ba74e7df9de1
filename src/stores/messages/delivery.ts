import { MessagingService, type SendMessageParams } from '@/services/messaging/MessagingService';
import { acknowledgeNote } from '@/services/messaging/sendNote';
import type { SendAttempt } from '@/services/messaging/types';
import type { LocalMessage } from './localMessages';
import type { Mailbox } from './Mailbox';
import { changeMessage, findMessage } from './threads';

/** By owner and id. Side by side, two tries would each encrypt and pay before either has left its attempt. */
const inFlight = new Map<string, Promise<void>>();

/**
 * Sends the held message of this id, or finishes an earlier try of it, and files how that ended. The
 * sender can't open its own note, so this copy is the only one: it is stored before anything goes out.
 */
export function deliver(mailbox: Mailbox, id: string, pin?: string): Promise<void> {
  const key = mailbox.owner + id;
  const delivery =
    inFlight.get(key) ?? sendAndStore(mailbox, id, pin).finally(() => inFlight.delete(key));
  inFlight.set(key, delivery);
  return delivery;
}

async function sendAndStore(mailbox: Mailbox, id: string, pin?: string): Promise<void> {
  const read = async () => findMessage((await mailbox.read()).threads, id);
  const change = (to: (message: LocalMessage) => LocalMessage) =>
    mailbox.changeThreads((threads) => changeMessage(threads, id, to));

  async function saveAttempt(attempt: SendAttempt): Promise<void> {
    if (!(await change((message) => ({ ...message, attempt }))))
      throw new Error('The message could not be stored on this phone, so it was not sent.');
  }

  const copy = await read();
  if (!copy || copy.status === 'confirmed') return;
  const { threadId: recipientAddress, content, attempt } = copy;
  const params: SendMessageParams = {
    senderAddress: mailbox.owner,
    recipientAddress,
    content,
    attempt,
    saveAttempt,
  };
  try {
    const { message } = await MessagingService.getInstance().sendMessage(params, pin);
    if (await change(() => message)) await acknowledgeNote(message.id);
  } catch (error) {
    if (!(await read())) return; // a fetch has found it on the chain meanwhile
    await change((message) => ({ ...message, status: 'failed' }));
    throw error;
  }
}
