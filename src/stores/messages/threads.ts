import { type LocalMessage, insertSorted } from './localMessages';

export interface MessageThread {
  friendAddress: string;
  /** Oldest first. */
  messages: LocalMessage[];
  lastMessage?: LocalMessage;
  /** 0 if there is no message. */
  lastMessageTimestamp: number;
  unreadCount: number;
  /** When the conversation was last opened, all messages up to this round were there. They count as read. */
  readUpToRound?: number;
}

/** By the counterpart's address. Immutable: functions return the same map if nothing changes. */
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

/** A thread's messages by id. One that is being sent is listed under its transaction id too. */
export function byId({ messages }: MessageThread): ReadonlyMap<string, LocalMessage> {
  const cached = indexes.get(messages);
  if (cached) return cached;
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

/** Replaces the message by the result of `change`, or removes it if that is undefined. */
export function changeMessage(
  threads: Threads,
  id: string,
  change: (message: LocalMessage) => LocalMessage | undefined,
): Threads {
  const message = findMessage(threads, id);
  if (!message) return threads;
  const changed = change(message);
  return changeThread(threads, message.threadId, (thread) => {
    const others = thread.messages.filter((other) => other !== message);
    return withMessages(thread, insertSorted(others, changed ? [changed] : []));
  });
}

/** In rounds, half a minute. A payment can be seen before it is confirmed, so its copy may even be confirmed first. */
const MAX_LEAD = 10;

/**
 * The ids of the thread's messages that another address has sent too, unless that was long after. Anybody can copy an
 * encrypted note from the chain and send it as his own, although he can't read it.
 */
export function findCopies(
  { friendAddress, messages }: MessageThread,
  threads: Threads,
): ReadonlySet<string> {
  const firstElsewhere = new Map(messages.map(({ ephemeralKey }) => [ephemeralKey, Infinity]));
  for (const thread of threads.values()) {
    if (thread.friendAddress === friendAddress) continue;
    for (const { ephemeralKey: key, confirmedRound = 0 } of thread.messages) {
      const first = key && firstElsewhere.get(key);
      if (first) firstElsewhere.set(key, Math.min(first, confirmedRound));
    }
  }
  const mayBeCopy = ({ ephemeralKey, confirmedRound = Infinity }: LocalMessage) =>
    firstElsewhere.get(ephemeralKey)! < confirmedRound + MAX_LEAD;
  return new Set(messages.filter(mayBeCopy).map(({ id }) => id));
}

/**
 * Adds the messages that are not in their threads yet. With `countAsUnread`, received ones increase the unread count,
 * except those up to the thread's `readUpToRound`.
 */
export function addMessages(
  threads: Threads,
  messages: readonly LocalMessage[],
  countAsUnread: boolean,
): Threads {
  let result: Map<string, MessageThread> | undefined;
  for (const [address, candidates] of byThread(messages)) {
    const thread = threadWith(threads, address);
    const existing = byId(thread);
    const added = candidates.filter(({ id }) => !existing.has(id));
    if (added.length === 0) continue;
    const { readUpToRound = 0 } = thread;
    const isUnread = ({ direction, confirmedRound = Infinity }: LocalMessage) =>
      countAsUnread && direction === 'received' && confirmedRound > readUpToRound;
    const unreadCount = thread.unreadCount + added.filter(isUnread).length;
    result ??= new Map(threads);
    result.set(
      address,
      withMessages({ ...thread, unreadCount }, insertSorted(thread.messages, added)),
    );
  }
  return result ?? threads;
}

/** Without duplicate ids. */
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
