import type { MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { processInChunks } from '@/utils/async/processInChunks';
import type { LocalMessage } from './localMessages';

/** Its text is encrypted; earlier versions kept it as `content`. */
export type StoredMessage = Omit<LocalMessage, 'content'> & { content?: string; sealed?: string };

/** A held message never changes, so it is encrypted once and not with every write. */
const ciphertexts = new WeakMap<LocalMessage, string>();

/** False while there is no key yet: then the texts are stored as they were written. */
export async function encryptMessages(
  messages: readonly LocalMessage[],
  seal: MessageCipher,
): Promise<boolean> {
  const added = messages.filter((message) => !ciphertexts.has(message));
  const sealed = await seal.encrypt(added.map(({ content }) => content));
  sealed?.forEach((text, place) => ciphertexts.set(added[place]!, text));
  return sealed !== undefined;
}

export function toStored(message: LocalMessage): StoredMessage {
  const sealed = ciphertexts.get(message);
  if (sealed === undefined) return message;
  const { content, ...others } = message;
  return { ...others, sealed };
}

/** Fails when a text doesn't open. */
export async function decryptMessages(
  stored: readonly StoredMessage[],
  seal: MessageCipher,
): Promise<LocalMessage[]> {
  const opened = await seal.decrypt(stored.flatMap(({ sealed }) => sealed ?? []));
  let next = 0;
  return processInChunks(stored, ({ sealed, ...message }) => {
    const { content = '', status, timestamp, block } = message;
    const held: LocalMessage = {
      ...message,
      content: sealed === undefined ? content : opened[next++]!,
      // Nobody is sending it any more: it waits for a retry
      status: status === 'pending' ? 'failed' : status,
      timestamp: block?.timestamp ?? timestamp,
    };
    if (sealed !== undefined) ciphertexts.set(held, sealed);
    return held;
  });
}
