import { MessagingService } from '@/services/messaging/MessagingService';
import { acknowledgeNote } from '@/services/messaging/sendNote';
import type { MessagePage } from '@/services/messaging/types';
import { roundOf } from './localMessages';
import type { Mailbox } from './Mailbox';
import { findSentMessage, isKnownRow, mergePage } from './pages';
import { changeThread, type MessageThread } from './threads';

/** `beforeRound` is for the request that follows. */
export type OlderMessages = { hasMore: boolean; beforeRound?: number };

interface PageQuery {
  /** Absent: all conversations. */
  friend?: string;
  beforeRound?: number;
  fromRound?: number;
  pin?: string;
}

const getOlderMessages = ({ beforeRound }: MessagePage) => ({
  hasMore: !!beforeRound,
  beforeRound,
});

/**
 * All that was written since the last time: a conversation further back than a page has no other way in. The next time
 * begins where the chain was read to, so that a row that any service tells of late is still to come.
 */
export async function fetchInbox(mailbox: Mailbox, pin?: string): Promise<void> {
  const { readUpToRound = 0 } = await mailbox.read();
  const fromRound = readUpToRound && readUpToRound + 1;
  let reachedRound = Infinity;
  let beforeRound: number | undefined;
  do {
    const page = await fetchPage(mailbox, { beforeRound, fromRound, pin }, true);
    reachedRound = Math.min(reachedRound, page.reachedRound ?? readUpToRound);
    beforeRound = page.beforeRound;
  } while (beforeRound && !mailbox.isClosed);
  if (reachedRound > readUpToRound) await mailbox.change(() => ({ readUpToRound: reachedRound }));
}

/** The newest page and, after a long absence, all that lies between it and what is held. */
export async function fetchNewest(
  mailbox: Mailbox,
  friend: string,
  pin?: string,
): Promise<OlderMessages> {
  const { threads, readUpToRound = 0 } = await mailbox.read();
  const held = threads.get(friend);
  const heldFrom = held?.readUpToRound ?? held?.messages.map(roundOf).find(Boolean) ?? 0;
  const reach = Math.max(readUpToRound, heldFrom);
  let page = await fetchPage(mailbox, { friend, pin });
  while (reach && page.beforeRound && page.beforeRound > reach)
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

/** Goes on until there is more to show, or nothing left: a page may hold only what is known, or own. */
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
  { friend, pin, ...rounds }: PageQuery,
  isNews = false,
): Promise<MessagePage> {
  const { owner } = mailbox;
  const service = MessagingService.getInstance();
  const pair = await service.deriveMessagingKeyPair(owner, pin);
  const { threads } = await mailbox.read();
  const options = { ...rounds, isKnown: isKnownRow.bind(undefined, threads, owner) };
  const page = friend
    ? await service.fetchMessages(owner, friend, pair, options)
    : await service.fetchAllConversations(owner, pair, options);
  await storePage(mailbox, page, isNews);
  return page;
}

async function storePage(mailbox: Mailbox, page: MessagePage, isNews: boolean): Promise<void> {
  const before = (await mailbox.read()).threads;
  const settled = page.sent.filter((row) => findSentMessage(before, row)?.attempt);
  if (await mailbox.changeThreads((threads) => mergePage(threads, page, isNews)))
    for (const { id } of settled) await acknowledgeNote(id);
}
