import type { MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { processInChunks } from '@/utils/async/processInChunks';
import type { LocalMessage } from './localMessages';

/** `sealed` is the encrypted text. Earlier versions stored it in clear as `content`. */
export type StoredMessage = Omit<LocalMessage, 'content'> & { content?: string; sealed?: string };

/**
 * Caches the encrypted texts, so that a write encrypts only new messages. Message objects are never changed in place.
 */
const ciphertexts = new WeakMap<LocalMessage, string>();

/** Returns false if there is no key yet. `toStored` then leaves the texts in clear. */
export async function encryptMessages(
  messages: readonly LocalMessage[],
  cipher: MessageCipher,
): Promise<boolean> {
  const added = messages.filter((message) => !ciphertexts.has(message));
  const encrypted = await cipher.encrypt(added.map(({ content }) => content));
  encrypted?.forEach((text, index) => ciphertexts.set(added[index]!, text));
  return encrypted !== undefined;
}

export function toStored(message: LocalMessage): StoredMessage {
  const sealed = ciphertexts.get(message);
  if (sealed === undefined) return message;
  const { content, ...others } = message;
  return { ...others, sealed };
}

/** Rejects when a text can't be decrypted. */
export async function decryptMessages(
  stored: readonly StoredMessage[],
  cipher: MessageCipher,
): Promise<LocalMessage[]> {
  const decrypted = await cipher.decrypt(stored.flatMap(({ sealed }) => sealed ?? []));
  let next = 0;
  return processInChunks(stored, ({ sealed, ...message }) => {
    const { content = '', status, timestamp, block } = message;
    const local: LocalMessage = {
      ...message,
      content: sealed === undefined ? content : decrypted[next++]!,
      // The app was closed while it was being sent, so let the user retry
      status: status === 'pending' ? 'failed' : status,
      timestamp: block?.timestamp ?? timestamp,
    };
    if (sealed !== undefined) ciphertexts.set(local, sealed);
    return local;
  });
}

/**
 * For messages that nothing changes any more. Each text is decrypted when it is first read, as there may be thousands, and a
 * screen shows only a few. Rejects if the key is not the right one.
 */
export async function decryptWhenRead(
  stored: readonly StoredMessage[],
  cipher: MessageCipher,
): Promise<LocalMessage[]> {
  if (stored.length === 0) return [];
  const decrypt = await cipher.getDecryption();
  decrypt(stored[0]!.sealed!); // with a wrong key, this fails here and not while a screen is rendered
  return processInChunks(stored, ({ sealed = '', ...message }) => {
    let text: string | undefined;
    // Not written as a getter: the bundler's code would call that while it builds the object
    const get = () => (text ??= decrypt(sealed));
    return Object.defineProperty({ ...message, content: '' }, 'content', { get });
  });
}
