import { generalStorage } from '@/platform/storage/generalStorage';
import { packKey } from '@/services/messaging/storage/messageStorage';
import type { MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { processInChunks } from '@/utils/async/processInChunks';
import { parseJson } from '@/utils/json/parseJson';
import { type LocalMessage, roundOf } from './localMessages';
import { decryptWhenRead, encryptMessages, type StoredMessage, toStored } from './storedMessages';

const PACK_SIZE = 200;

const packed = new WeakSet<LocalMessage>();
export const isPacked = (message: LocalMessage): boolean => packed.has(message);

/** Whether nothing will change the message any more. */
const isFinal = (message: LocalMessage): boolean =>
  message.status === 'confirmed' && !message.attempt && roundOf(message) !== undefined;

/**
 * Stores old messages in packs of 200, which are written only once. The record with an account's threads is written
 * again with every change, so it must stay small even if somebody sends thousands of messages, which costs next to
 * nothing.
 */
export class MessagePacks {
  private count = 0;

  constructor(
    private readonly owner: string,
    private readonly cipher: MessageCipher,
  ) {}

  async read(): Promise<LocalMessage[]> {
    const stored: StoredMessage[] = [];
    for (this.count = 0; ; this.count++) {
      const text = await generalStorage.getItem(packKey(this.owner, this.count));
      if (text === null) break;
      const pack = parseJson(text, (list: StoredMessage[]) => [...list]);
      if (!pack) throw new Error('Not a pack of messages');
      stored.push(...pack);
    }
    const messages = await decryptWhenRead(stored, this.cipher);
    for (const message of messages) packed.add(message);
    return messages;
  }

  /**
   * Moves messages into packs once there are many. Write the threads' record afterwards, so that no message is lost.
   */
  async fill(unpacked: readonly LocalMessage[]): Promise<void> {
    const final = unpacked.filter(isFinal);
    if (final.length < 2 * PACK_SIZE || !(await encryptMessages(final, this.cipher))) return;
    const packs = Array.from({ length: Math.floor(final.length / PACK_SIZE) }, (_, index) =>
      final.slice(index * PACK_SIZE, (index + 1) * PACK_SIZE),
    );
    const entries = await processInChunks(packs, (pack, index) => {
      const key = packKey(this.owner, this.count + index);
      return [key, JSON.stringify(pack.map(toStored))] as const;
    });
    await generalStorage.multiSet(entries);
    this.count += packs.length;
    for (const message of packs.flat()) packed.add(message);
  }
}
