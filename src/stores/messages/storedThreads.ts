import type { MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { parseJson } from '@/utils/json/parseJson';
import { isPacked, type MessagePacks } from './MessagePacks';
import { decryptMessages, encryptMessages, type StoredMessage, toStored } from './storedMessages';
import { addMessages, type MessageThread, type Threads } from './threads';

type StoredThread = Omit<MessageThread, 'messages'> & { messages: StoredMessage[] };

const getUnpackedMessages = ({ messages }: MessageThread) =>
  messages.filter((message) => !isPacked(message));

/**
 * The threads' record, without messages that are in packs. `isEncrypted` is false if the texts are in clear, as there
 * is no key yet.
 */
export async function writeThreads(threads: Threads, packs: MessagePacks, cipher: MessageCipher) {
  const nonEmpty = [...threads].filter(([, { messages }]) => messages.length > 0);
  await packs.fill(nonEmpty.flatMap(([, thread]) => getUnpackedMessages(thread)));
  const unpacked = nonEmpty.map(([, thread]) => getUnpackedMessages(thread));
  const isEncrypted = await encryptMessages(unpacked.flat(), cipher);
  const stored = nonEmpty.map(([address, { lastMessage: _, ...thread }], index) => [
    address,
    { ...thread, messages: unpacked[index]!.map(toStored) },
  ]);
  return { text: JSON.stringify(Object.fromEntries(stored)), isEncrypted };
}

/** Rejects when the text or a pack is damaged, or the messages can't be decrypted. */
export async function readThreads(
  text: string,
  packs: MessagePacks,
  cipher: MessageCipher,
): Promise<Threads> {
  const stored = parseJson(text, threadsIn);
  if (!stored) throw new Error('Not a set of threads');
  const packed = await packs.read();
  const unpacked = stored.flatMap(([, { messages }]) => messages);
  const empty = new Map(stored.map(([address, thread]) => [address, { ...thread, messages: [] }]));
  return addMessages(empty, [...packed, ...(await decryptMessages(unpacked, cipher))], false);
}

function threadsIn(stored: Record<string, StoredThread>): [string, StoredThread][] {
  const threads = Object.entries(stored);
  if (Array.isArray(stored) || !threads.every(([, { messages }]) => Array.isArray(messages)))
    throw new Error('Not a set of threads');
  return threads;
}
