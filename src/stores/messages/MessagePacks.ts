import { appStorage } from '@/platform/storage/appStorage';
import { packKey } from '@/services/messaging/storage/mailStorage';
import type { TextSeal } from '@/services/messaging/storage/TextSeal';
import { processInChunks } from '@/utils/async/processInChunks';
import { parseJson } from '@/utils/json/parseJson';
import { type HeldMessage, roundOf } from './heldMessages';
import { openMessages, sealMessages, type StoredMessage, toStored } from './storedMessages';

const PACK = 200;

const packed = new WeakSet<HeldMessage>();
export const isPacked = (message: HeldMessage): boolean => packed.has(message);

/** Nothing changes such a message any more. */
const isSettled = (message: HeldMessage): boolean =>
  message.status === 'confirmed' && !message.attempt && roundOf(message) !== undefined;

/**
 * The record of an account's threads is written anew with every change, and anybody can fill it for next to nothing.
 * So most messages are beside it, in packs that are written once.
 */
export class MessagePacks {
  private count = 0;

  constructor(
    private readonly owner: string,
    private readonly seal: TextSeal,
  ) {}

  async read(): Promise<HeldMessage[]> {
    const stored: StoredMessage[] = [];
    for (this.count = 0; ; this.count++) {
      const text = await appStorage.getItem(packKey(this.owner, this.count));
      if (text === null) break;
      const pack = parseJson(text, (list: StoredMessage[]) => [...list]);
      if (!pack) throw new Error('Not a pack of messages');
      stored.push(...pack);
    }
    const messages = await openMessages(stored, this.seal);
    for (const message of messages) packed.add(message);
    return messages;
  }

  /** Takes settled messages over from the threads' record once there are many. It is to be written after this. */
  async fill(loose: readonly HeldMessage[]): Promise<void> {
    const settled = loose.filter(isSettled);
    if (settled.length < 2 * PACK || !(await sealMessages(settled, this.seal))) return;
    const packs = Array.from({ length: Math.floor(settled.length / PACK) }, (_, place) =>
      settled.slice(place * PACK, (place + 1) * PACK),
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
