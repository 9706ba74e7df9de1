import type { ChatMessage, MessagePage, NoteRow, SendAttempt } from '@/services/messaging/types';

export interface HeldMessage extends ChatMessage {
  /** Of an own message, until it is known to be sent. */
  attempt?: SendAttempt;
  /** Where the chain has an own message. That places it among the replies, whatever this phone's clock said. */
  block?: Pick<NoteRow, 'round' | 'timestamp'>;
}

export interface MessageThread {
  friendAddress: string;
  /** Oldest first. */
  messages: HeldMessage[];
  lastMessage?: HeldMessage;
  /** 0 without a message. */
  lastMessageTimestamp: number;
  unreadCount: number;
  /** Up to this round the conversation was read without a gap. */
  readUpToRound?: number;
}

/** By the counterpart's address. Never changed in place: a change that changes nothing gives the same map. */
export type Threads = ReadonlyMap<string, MessageThread>;

/** Blocks are timed in whole seconds, and several can share one. */
const secondOf = ({ block, timestamp }: HeldMessage) =>
  Math.floor((block?.timestamp ?? timestamp) / 1000);
const roundOf = ({ block, confirmedRound }: HeldMessage) =>
  confirmedRound ?? block?.round ?? Number.MAX_SAFE_INTEGER;

/** The thread with these messages, each id once and in order. */
export function withMessages(thread: MessageThread, all: readonly HeldMessage[]): MessageThread {
  const seen = new Set<string>();
  const messages = all
    .filter(({ id }) => !seen.has(id) && seen.add(id))
    .sort((a, b) => secondOf(a) - secondOf(b) || roundOf(a) - roundOf(b));
  const lastMessage = messages.at(-1);
  return { ...thread, messages, lastMessage, lastMessageTimestamp: lastMessage?.timestamp ?? 0 };
}

export function changeThread(
  threads: Threads,
  friendAddress: string,
  change: (thread: MessageThread) => MessageThread,
): Threads {
  const empty = { friendAddress, messages: [], lastMessageTimestamp: 0, unreadCount: 0 };
  const before = threads.get(friendAddress) ?? empty;
  const after = change(before);
  return after === before ? threads : new Map(threads).set(friendAddress, after);
}

export function findMessage(threads: Threads, id: string): HeldMessage | undefined {
  for (const { messages } of threads.values()) {
    const message = messages.find((held) => held.id === id);
    if (message) return message;
  }
  return undefined;
}

/** Puts what `change` gives in the message's place; nothing removes it. */
export function changeMessage(
  threads: Threads,
  id: string,
  change: (message: HeldMessage) => HeldMessage | undefined,
): Threads {
  const message = findMessage(threads, id);
  if (!message) return threads;
  return changeThread(threads, message.threadId, (thread) =>
    withMessages(
      thread,
      thread.messages.flatMap((held) => (held === message ? (change(held) ?? []) : held)),
    ),
  );
}

/**
 * Adds those that are not there yet, each to its thread. As news, what was received counts as unread,
 * unless the conversation was read beyond it.
 */
export function addMessages(
  threads: Threads,
  messages: readonly HeldMessage[],
  isNews: boolean,
): Threads {
  let result = threads;
  for (const address of new Set(messages.map(({ threadId }) => threadId))) {
    result = changeThread(result, address, (thread) => {
      const arrived = messages.filter(({ threadId }) => threadId === address);
      const merged = withMessages(thread, [...thread.messages, ...arrived]);
      if (merged.messages.length === thread.messages.length) return thread;
      const unread = isNews ? countNews(merged) - countNews(thread) : 0;
      return { ...merged, unreadCount: thread.unreadCount + unread };
    });
  }
  return result;
}

const countNews = ({ messages, readUpToRound = 0 }: MessageThread) =>
  messages.filter(
    ({ direction, confirmedRound = Infinity }) =>
      direction === 'received' && confirmedRound > readUpToRound,
  ).length;

export const copyOf = (threads: Threads, { id, receiver }: NoteRow) =>
  threads.get(receiver)?.messages.find((held) => (held.attempt?.txId ?? held.id) === id);

/** Also settles the own copies that the page shows: one whose answer was lost went out after all. */
export function mergePage(threads: Threads, page: MessagePage, isNews: boolean): Threads {
  let result = threads;
  for (const row of page.sent) {
    const { id, round, timestamp } = row;
    const copy = copyOf(result, row);
    if (!copy || copy.block || !round) continue;
    result = changeMessage(result, copy.id, ({ attempt, ...message }) => ({
      ...message,
      id,
      status: 'confirmed',
      block: { round, timestamp },
    }));
  }
  return addMessages(result, page.messages, isNews);
}

export const messageIds = (threads: Threads) =>
  new Set([...threads.values()].flatMap(({ messages }) => messages.map(({ id }) => id)));
