import type { MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { parseJson } from '@/utils/json/parseJson';
import { isPacked, type MessagePacks } from './MessagePacks';
import { decryptMessages, encryptMessages, type StoredMessage, toStored } from './storedMessages';
import { addMessages, type MessageThread, type Threads } from './threads';

type StoredThread = Omit<MessageThread, 'messages'> & { messages: StoredMessage[] };

const getUnpackedMessages = ({ messages }: MessageThread) =>
  messages.filter((message) => !isPacked(message));

/** Of the messages those that are in no pack. `isSealed` is false while there is no key yet: then they are in clear. */
export async function writeThreads(threads: Threads, packs: MessagePacks, seal: MessageCipher) {
  const kept = [...threads].filter(([, { messages }]) => messages.length > 0);
  await packs.fill(kept.flatMap(([, thread]) => getUnpackedMessages(thread)));
  const loose = kept.map(([, thread]) => getUnpackedMessages(thread));
  const isSealed = await encryptMessages(loose.flat(), seal);
  const stored = kept.map(([address, { lastMessage: _, ...thread }], place) => [
    address,
    { ...thread, messages: loose[place]!.map(toStored) },
  ]);
  return { text: JSON.stringify(Object.fromEntries(stored)), isSealed };
}

/** Fails when the text holds no threads, or their messages don't open. */
export async function readThreads(
  text: string,
  packs: MessagePacks,
  seal: MessageCipher,
): Promise<Threads> {
  const stored = parseJson(text, threadsIn);
  if (!stored) throw new Error('Not a set of threads');
  const packed = await packs.read();
  const loose = stored.flatMap(([, { messages }]) => messages);
  const empty = new Map(stored.map(([address, thread]) => [address, { ...thread, messages: [] }]));
  return addMessages(empty, [...packed, ...(await decryptMessages(loose, seal))], false);
}

function threadsIn(stored: Record<string, StoredThread>): [string, StoredThread][] {
  const threads = Object.entries(stored);
  if (Array.isArray(stored) || !threads.every(([, { messages }]) => Array.isArray(messages)))
    throw new Error('Not a set of threads');
  return threads;
}
