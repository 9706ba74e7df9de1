import { MessagingService } from '@/services/messaging/MessagingService';
import { acknowledgeNote } from '@/services/messaging/sendNote';
import type { MessagePage } from '@/services/messaging/types';
import type { Mailbox } from './Mailbox';
import { changeThread, copyOf, mergePage, messageIds } from './threads';

/** `beforeRound` is for the request that follows. */
export type OlderMessages = { hasMore: boolean; beforeRound?: number };

const service = () => MessagingService.getInstance();
const olderThan = ({ beforeRound }: MessagePage) => ({ hasMore: !!beforeRound, beforeRound });

/** Rows may reach a service after newer ones did. These are the rounds of about a quarter of an hour. */
const LATE_ROUNDS = 300;
const since = (round?: number) => round && Math.max(1, round - LATE_ROUNDS);

/** All that was written since the last time: a conversation further back than a page has no other way in. */
export async function fetchInbox(mailbox: Mailbox, pin?: string): Promise<void> {
  const { owner } = mailbox;
  const fromRound = since((await mailbox.read()).readUpToRound);
  let newestRound: number | undefined;
  let beforeRound: number | undefined;
  do {
    const pair = await service().deriveMessagingKeyPair(owner, pin);
    const known = messageIds((await mailbox.read()).threads);
    const page = await service().fetchAllConversations(owner, pair, {
      known,
      beforeRound,
      fromRound,
    });
    await file(mailbox, page, true);
    newestRound ??= page.newestRound;
    beforeRound = page.beforeRound;
  } while (beforeRound && !mailbox.isClosed);
  if (newestRound) await mailbox.change(() => ({ readUpToRound: newestRound }));
}

/** The newest page and, after a long absence, all that lies between it and what is held. */
export async function fetchNewest(
  mailbox: Mailbox,
  friend: string,
  pin?: string,
): Promise<OlderMessages> {
  const held = (await mailbox.read()).threads.get(friend);
  const reach =
    held?.readUpToRound ??
    held?.messages.map(({ confirmedRound, block }) => confirmedRound ?? block?.round).find(Boolean);
  const newest = await fetchPage(mailbox, friend, { pin });
  let page = newest;
  while (reach && page.beforeRound && page.beforeRound > reach)
    page = await fetchPage(mailbox, friend, { beforeRound: page.beforeRound, pin });
  await noteReading(mailbox, friend, newest.newestRound, 0);
  return olderThan(page);
}

/** What has come since the conversation was read. It stays unread until somebody has seen it. */
export async function fetchNews(mailbox: Mailbox, friend: string): Promise<void> {
  const fromRound = since((await mailbox.read()).threads.get(friend)?.readUpToRound);
  const newest = await fetchPage(mailbox, friend, { fromRound }, true);
  let page = newest;
  while (fromRound && page.beforeRound)
    page = await fetchPage(mailbox, friend, { fromRound, beforeRound: page.beforeRound }, true);
  await noteReading(mailbox, friend, newest.newestRound);
}

const noteReading = (mailbox: Mailbox, friend: string, newestRound?: number, unread?: number) =>
  mailbox.changeThreads((threads) =>
    changeThread(threads, friend, (thread) => {
      const readUpToRound = newestRound ?? thread.readUpToRound;
      const unreadCount = unread ?? thread.unreadCount;
      const isSame = thread.unreadCount === unreadCount && thread.readUpToRound === readUpToRound;
      if (isSame || thread.messages.length === 0) return thread;
      return { ...thread, unreadCount, readUpToRound };
    }),
  );

/** Goes on until there is more to show, or nothing left: a page may hold only what is known, or own. */
export async function fetchOlder(
  mailbox: Mailbox,
  friend: string,
  beforeRound: number,
  pin?: string,
): Promise<OlderMessages> {
  let page = await fetchPage(mailbox, friend, { beforeRound, pin });
  while (page.beforeRound && page.messages.length === 0)
    page = await fetchPage(mailbox, friend, { beforeRound: page.beforeRound, pin });
  return olderThan(page);
}

async function fetchPage(
  mailbox: Mailbox,
  friend: string,
  { pin, ...rounds }: { beforeRound?: number; fromRound?: number; pin?: string },
  isNews = false,
): Promise<MessagePage> {
  const pair = await service().deriveMessagingKeyPair(mailbox.owner, pin);
  const known = messageIds((await mailbox.read()).threads);
  const page = await service().fetchMessages(mailbox.owner, friend, pair, { known, ...rounds });
  await file(mailbox, page, isNews);
  return page;
}

async function file(mailbox: Mailbox, page: MessagePage, isNews: boolean): Promise<void> {
  const before = (await mailbox.read()).threads;
  const settled = page.sent.filter((row) => copyOf(before, row)?.attempt);
  if (await mailbox.changeThreads((threads) => mergePage(threads, page, isNews)))
    for (const { id } of settled) await acknowledgeNote(id);
}
