import { type LocalMessage, insertSorted } from './localMessages';

export interface MessageThread {
  friendAddress: string;
  /** Oldest first. */
  messages: LocalMessage[];
  lastMessage?: LocalMessage;
  /** 0 without a message. */
  lastMessageTimestamp: number;
  unreadCount: number;
  /** Up to this round the conversation was read without a gap. */
  readUpToRound?: number;
}

/** By the counterpart's address. Never changed in place: a change that changes nothing gives the same map. */
export type Threads = ReadonlyMap<string, MessageThread>;

const threadWith = (threads: Threads, friendAddress: string): MessageThread =>
  threads.get(friendAddress) ?? {
    friendAddress,
    messages: [],
    lastMessageTimestamp: 0,
    unreadCount: 0,
  };

function withMessages(thread: MessageThread, messages: LocalMessage[]): MessageThread {
  const lastMessage = messages.at(-1);
  return { ...thread, messages, lastMessage, lastMessageTimestamp: lastMessage?.timestamp ?? 0 };
}

export function changeThread(
  threads: Threads,
  friendAddress: string,
  change: (thread: MessageThread) => MessageThread,
): Threads {
  const before = threadWith(threads, friendAddress);
  const after = change(before);
  return after === before ? threads : new Map(threads).set(friendAddress, after);
}

const indexes = new WeakMap<readonly LocalMessage[], Map<string, LocalMessage>>();

/** A thread's messages by their ids. One that is being sent is also there under its transaction's. */
export function byId({ messages }: MessageThread): ReadonlyMap<string, LocalMessage> {
  const known = indexes.get(messages);
  if (known) return known;
  const index = new Map(messages.map((message) => [message.id, message]));
  for (const message of messages) if (message.attempt) index.set(message.attempt.txId, message);
  indexes.set(messages, index);
  return index;
}

export function findMessage(threads: Threads, id: string): LocalMessage | undefined {
  for (const thread of threads.values()) {
    const message = byId(thread).get(id);
    if (message) return message;
  }
  return undefined;
}

/** Puts what `change` gives in the message's place; nothing removes it. */
export function changeMessage(
  threads: Threads,
  id: string,
  change: (message: LocalMessage) => LocalMessage | undefined,
): Threads {
  const message = findMessage(threads, id);
  if (!message) return threads;
  const changed = change(message);
  return changeThread(threads, message.threadId, (thread) => {
    const others = thread.messages.filter((held) => held !== message);
    return withMessages(thread, insertSorted(others, changed ? [changed] : []));
  });
}

/**
 * Adds those that are not there yet, each to its thread. As news, what was received counts as unread,
 * unless the conversation was read beyond it.
 */
export function addMessages(
  threads: Threads,
  messages: readonly LocalMessage[],
  isNews: boolean,
): Threads {
  let result: Map<string, MessageThread> | undefined;
  for (const [address, arrived] of byThread(messages)) {
    const thread = threadWith(threads, address);
    const held = byId(thread);
    const added = arrived.filter(({ id }) => !held.has(id));
    if (added.length === 0) continue;
    const { readUpToRound = 0 } = thread;
    const isUnread = ({ direction, confirmedRound = Infinity }: LocalMessage) =>
      isNews && direction === 'received' && confirmedRound > readUpToRound;
    const unreadCount = thread.unreadCount + added.filter(isUnread).length;
    result ??= new Map(threads);
    result.set(
      address,
      withMessages({ ...thread, unreadCount }, insertSorted(thread.messages, added)),
    );
  }
  return result ?? threads;
}

/** Each id once. */
function byThread(messages: readonly LocalMessage[]): Map<string, LocalMessage[]> {
  const threads = new Map<string, LocalMessage[]>();
  const seen = new Set<string>();
  for (const message of messages) {
    if (seen.has(message.id)) continue;
    seen.add(message.id);
    const thread = threads.get(message.threadId);
    if (thread) thread.push(message);
    else threads.set(message.threadId, [message]);
  }
  return threads;
}
