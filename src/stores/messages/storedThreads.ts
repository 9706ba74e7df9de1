import type { TextSeal } from '@/services/messaging/storage/TextSeal';
import { parseJson } from '@/utils/json/parseJson';
import { type HeldMessage, type MessageThread, type Threads, withMessages } from './threads';

/** Its text is encrypted; earlier versions kept it as `content`. */
type StoredMessage = Omit<HeldMessage, 'content'> & { content?: string; sealed?: string };
type StoredThread = Omit<MessageThread, 'messages'> & { messages: StoredMessage[] };

/** A held message never changes, so it is encrypted once and not with every write. */
const sealedTexts = new WeakMap<HeldMessage, string>();

/** `isSealed` is false while there is no key yet: then the texts are as they were written. */
export async function writeThreads(threads: Threads, seal: TextSeal) {
  const kept = [...threads].filter(([, { messages }]) => messages.length > 0);
  const added = kept.flatMap(([, { messages }]) => messages.filter((one) => !sealedTexts.has(one)));
  const sealed = await seal.seal(added.map(({ content }) => content));
  sealed?.forEach((text, place) => sealedTexts.set(added[place]!, text));

  const stored = kept.map(([address, { lastMessage: _, ...thread }]) => {
    const messages = thread.messages.map((message): StoredMessage => {
      const { content, ...others } = message;
      const text = sealedTexts.get(message);
      return text === undefined ? message : { ...others, sealed: text };
    });
    return [address, { ...thread, messages }];
  });
  return { text: JSON.stringify(Object.fromEntries(stored)), isSealed: sealed !== undefined };
}

/** Fails when the text holds no threads, or their messages don't open. */
export async function readThreads(text: string, seal: TextSeal): Promise<Threads> {
  const stored = parseJson(text, threadsIn);
  if (!stored) throw new Error('Not a set of threads');
  const sealed = stored.flatMap(([, { messages }]) => messages.flatMap((one) => one.sealed ?? []));
  const opened = await seal.open(sealed);
  const texts = new Map(sealed.map((one, place) => [one, opened[place]!]));

  const hold = ({ sealed, ...known }: StoredMessage): HeldMessage => {
    if (sealed === undefined) return { content: '', ...known };
    const held = { ...known, content: texts.get(sealed)! };
    sealedTexts.set(held, sealed);
    return held;
  };
  return new Map(
    stored.map(([address, thread]) => {
      const messages = thread.messages.map(hold).map(interrupted);
      return [address, withMessages({ ...thread, messages }, messages)];
    }),
  );
}

function threadsIn(stored: Record<string, StoredThread>): [string, StoredThread][] {
  const threads = Object.entries(stored);
  if (Array.isArray(stored) || !threads.every(([, { messages }]) => Array.isArray(messages)))
    throw new Error('Not a set of threads');
  return threads;
}

/** Nobody is sending it any more: it waits for a retry. */
const interrupted = (message: HeldMessage): HeldMessage =>
  message.status === 'pending' ? { ...message, status: 'failed' } : message;
