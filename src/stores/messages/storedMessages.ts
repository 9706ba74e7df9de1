import type { TextSeal } from '@/services/messaging/storage/TextSeal';
import { processInChunks } from '@/utils/async/processInChunks';
import type { HeldMessage } from './heldMessages';

/** Its text is encrypted; earlier versions kept it as `content`. */
export type StoredMessage = Omit<HeldMessage, 'content'> & { content?: string; sealed?: string };

/** A held message never changes, so it is encrypted once and not with every write. */
const sealedTexts = new WeakMap<HeldMessage, string>();

/** False while there is no key yet: then the texts are stored as they were written. */
export async function sealMessages(
  messages: readonly HeldMessage[],
  seal: TextSeal,
): Promise<boolean> {
  const added = messages.filter((message) => !sealedTexts.has(message));
  const sealed = await seal.seal(added.map(({ content }) => content));
  sealed?.forEach((text, place) => sealedTexts.set(added[place]!, text));
  return sealed !== undefined;
}

export function toStored(message: HeldMessage): StoredMessage {
  const sealed = sealedTexts.get(message);
  if (sealed === undefined) return message;
  const { content, ...others } = message;
  return { ...others, sealed };
}

/** Fails when a text doesn't open. */
export async function openMessages(
  stored: readonly StoredMessage[],
  seal: TextSeal,
): Promise<HeldMessage[]> {
  const opened = await seal.open(stored.flatMap(({ sealed }) => sealed ?? []));
  let next = 0;
  return processInChunks(stored, ({ sealed, ...message }) => {
    const { content = '', status, timestamp, block } = message;
    const held: HeldMessage = {
      ...message,
      content: sealed === undefined ? content : opened[next++]!,
      // Nobody is sending it any more: it waits for a retry
      status: status === 'pending' ? 'failed' : status,
      timestamp: block?.timestamp ?? timestamp,
    };
    if (sealed !== undefined) sealedTexts.set(held, sealed);
    return held;
  });
}
