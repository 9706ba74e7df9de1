import { appStorage } from '@/platform/storage/appStorage';
import { packKey } from '@/services/messaging/storage/messageStorage';
import type { MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { processInChunks } from '@/utils/async/processInChunks';
import { parseJson } from '@/utils/json/parseJson';
import { type LocalMessage, roundOf } from './localMessages';
import { decryptMessages, encryptMessages, type StoredMessage, toStored } from './storedMessages';

const PACK_SIZE = 200;

const packed = new WeakSet<LocalMessage>();
export const isPacked = (message: LocalMessage): boolean => packed.has(message);

/** Nothing changes such a message any more. */
const isFinal = (message: LocalMessage): boolean =>
  message.status === 'confirmed' && !message.attempt && roundOf(message) !== undefined;

/**
 * The record of an account's threads is written anew with every change, and anybody can fill it for next to nothing.
 * So most messages are beside it, in packs that are written once.
 */
export class MessagePacks {
  private count = 0;

  constructor(
    private readonly owner: string,
    private readonly seal: MessageCipher,
  ) {}

  async read(): Promise<LocalMessage[]> {
    const stored: StoredMessage[] = [];
    for (this.count = 0; ; this.count++) {
      const text = await appStorage.getItem(packKey(this.owner, this.count));
      if (text === null) break;
      const pack = parseJson(text, (list: StoredMessage[]) => [...list]);
      if (!pack) throw new Error('Not a pack of messages');
      stored.push(...pack);
    }
    const messages = await decryptMessages(stored, this.seal);
    for (const message of messages) packed.add(message);
    return messages;
  }

  /** Takes settled messages over from the threads' record once there are many. It is to be written after this. */
  async fill(loose: readonly LocalMessage[]): Promise<void> {
    const settled = loose.filter(isFinal);
    if (settled.length < 2 * PACK_SIZE || !(await encryptMessages(settled, this.seal))) return;
    const packs = Array.from({ length: Math.floor(settled.length / PACK_SIZE) }, (_, place) =>
      settled.slice(place * PACK_SIZE, (place + 1) * PACK_SIZE),
    );
    const entries = await processInChunks(packs, (pack, place) => {
      const key = packKey(this.owner, this.count + place);
      return [key, JSON.stringify(pack.map(toStored))] as const;
    });
    await appStorage.multiSet(entries);
    this.count += packs.length;
    for (const message of packs.flat()) packed.add(message);
  }
}
