import { MessagingService } from '@/services/messaging/MessagingService';
import { readAttempt } from '@/services/messaging/sendNote';
import type { MessagePage } from '@/services/messaging/types';
import { unlessSlow } from '@/utils/async/unlessSlow';
import { deliveryStatus, type LocalMessage, roundOf } from './localMessages';
import type { Mailbox } from './Mailbox';
import { isKnownRow, mergePage } from './pages';
import { changeMessage, changeThread, type MessageThread } from './threads';

/** Pass `beforeRound` to the next request. */
export type OlderMessages = { hasMore: boolean; beforeRound?: number };

interface PageQuery {
  /** Without it, all conversations. */
  friend?: string;
  beforeRound?: number;
  fromRound?: number;
  asksChain?: boolean;
  pin?: string;
}

const getOlderMessages = ({ beforeRound }: MessagePage) => ({
  hasMore: !!beforeRound,
  beforeRound,
});

/**
 * Fetches all messages since the last call, however many pages they have. The next call begins after the last round
 * that the indexer had reached, so that no message is missed if a service was behind. It goes on where this one was
 * interrupted, as a stranger can send thousands of notes. With `asksChain` it doesn't depend on the back end, which may have
 * fallen behind.
 */
export async function fetchInbox(mailbox: Mailbox, pin?: string, asksChain = false): Promise<void> {
  const { readUpTo, readFrom, reached: reachedBefore } = (await mailbox.read()).progress;

  async function readPages(after: number, beforeRound?: number, reached = Infinity) {
    const fromRound = after && after + 1;
    do {
      const page = await fetchPage(mailbox, { beforeRound, fromRound, asksChain, pin }, true);
      reached = Math.min(reached, page.reachedRound ?? after);
      beforeRound = page.beforeRound;
      const progress = { readUpTo, readFrom: beforeRound, reached };
      if (beforeRound && after === readUpTo) await mailbox.change(() => ({ progress }));
    } while (beforeRound && !mailbox.isClosed);
    return reached;
  }

  let reached = await readPages(reachedBefore ?? readUpTo);
  if (readFrom) reached = await readPages(readUpTo, readFrom, reached);
  if (reached > readUpTo) await mailbox.change(() => ({ progress: { readUpTo: reached } }));
}

/** Fetches the newest page of a conversation, and further pages until there is no gap to the stored messages. */
export async function fetchNewest(
  mailbox: Mailbox,
  friend: string,
  pin?: string,
): Promise<OlderMessages> {
  const { threads, progress } = await mailbox.read();
  const thread = threads.get(friend);
  const threadRound = thread?.readUpToRound ?? thread?.messages.map(roundOf).find(Boolean) ?? 0;
  const storedUpTo = Math.max(progress.readUpTo, threadRound);
  let page = await fetchPage(mailbox, { friend, pin });
  while (storedUpTo && page.beforeRound && page.beforeRound > storedUpTo)
    page = await fetchPage(mailbox, { friend, beforeRound: page.beforeRound, pin });
  await mailbox.changeThreads((now) => changeThread(now, friend, markAsRead));
  return getOlderMessages(page);
}

function markAsRead(thread: MessageThread): MessageThread {
  const newest = thread.messages.findLast(roundOf);
  const readUpToRound = newest ? roundOf(newest) : thread.readUpToRound;
  if (thread.unreadCount === 0 && thread.readUpToRound === readUpToRound) return thread;
  return { ...thread, unreadCount: 0, readUpToRound };
}

/** Fetches pages until one has a new message, or there are no more: a page may have only known or invalid rows. */
export async function fetchOlder(
  mailbox: Mailbox,
  friend: string,
  beforeRound: number,
  pin?: string,
): Promise<OlderMessages> {
  let page = await fetchPage(mailbox, { friend, beforeRound, pin });
  while (page.beforeRound && page.messages.length + page.sent.length === 0)
    page = await fetchPage(mailbox, { friend, beforeRound: page.beforeRound, pin });
  return getOlderMessages(page);
}

async function fetchPage(
  mailbox: Mailbox,
  { friend, pin, ...query }: PageQuery,
  countAsUnread = false,
): Promise<MessagePage> {
  const { owner } = mailbox;
  const service = MessagingService.getInstance();
  const pair = await service.deriveMessagingKeyPair(owner, pin);
  const { threads } = await mailbox.read();
  const options = { ...query, isKnown: isKnownRow.bind(undefined, threads, owner) };
  const page = friend
    ? await service.fetchMessages(owner, friend, pair, options)
    : await service.fetchAllConversations(owner, pair, options);
  await mailbox.changeThreads((now) => mergePage(now, page, countAsUnread));
  await markExpired(mailbox);
  return page;
}

/** Marks the messages as failed whose payment has expired without being confirmed. */
async function markExpired(mailbox: Mailbox): Promise<void> {
  const { threads } = await mailbox.read();
  const all = [...threads.values()].flatMap(({ messages }) => messages);
  const unconfirmed = all.filter((message) => deliveryStatus(message) === 'unknown');
  await Promise.all(
    unconfirmed.map(async ({ id, attempt }) => {
      if ((await unlessSlow(readAttempt(attempt!))) !== 'expired') return;
      // It may have been sent anew meanwhile
      const forget = (now: LocalMessage) =>
        now.attempt?.txId === attempt!.txId ? { ...now, attempt: undefined } : now;
      await mailbox.changeThreads((now) => changeMessage(now, id, forget));
    }),
  );
}
