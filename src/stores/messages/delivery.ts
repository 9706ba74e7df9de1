import { MessagingService, type SendMessageParams } from '@/services/messaging/MessagingService';
import { NoteFailure } from '@/services/messaging/sendNote';
import type { SendAttempt } from '@/services/messaging/types';
import { findCause } from '@/utils/errors/errorCauses';
import { deliveryStatus, type LocalMessage } from './localMessages';
import type { Mailbox } from './Mailbox';
import { changeMessage, findMessage } from './threads';

/** By owner and message id. Without it two simultaneous calls would both send the message, and pay twice. */
const inFlight = new Map<string, Promise<void>>();

/**
 * Sends a stored message, or continues an earlier attempt, and stores the result. The message must be stored before it
 * is sent: this is the only readable copy, as the sender can't decrypt its own note.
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
    if (await change((message) => ({ ...message, attempt }))) return;
    await change((message) => ({ ...message, attempt: undefined }));
    throw new Error('The message could not be stored on this phone, so it was not sent.');
  }

  const stored = await read();
  if (!stored || stored.status === 'confirmed') return;
  const { threadId: recipientAddress, content, attempt } = stored;
  const params: SendMessageParams = {
    senderAddress: mailbox.owner,
    recipientAddress,
    content,
    attempt,
    saveAttempt,
  };
  try {
    const { message } = await MessagingService.getInstance().sendMessage(params, pin);
    await change(() => message);
  } catch (error) {
    const message = await read();
    if (!message) return; // meanwhile a fetch has found it on the chain and given it another id
    const failedNote = findCause(error, NoteFailure);
    let { attempt } = message;
    if (failedNote?.status === 'expired') attempt = undefined;
    // Any other error says nothing about the payment of an earlier attempt
    else if (attempt && failedNote) attempt = { ...attempt, isRefused: !failedNote.isUnclear };
    const failure = { status: 'failed', attempt } as const;
    await change((current) => ({ ...current, ...failure }));
    if (deliveryStatus({ ...message, ...failure }) === 'failed') throw error;
  }
}
