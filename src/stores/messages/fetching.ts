import { MessagingService } from '@/services/messaging/MessagingService';
import { acknowledgeNote } from '@/services/messaging/sendNote';
import type { MessagePage } from '@/services/messaging/types';
import { useFriendsStore } from '@/stores/friendsStore';
import type { Mailbox } from './Mailbox';
import { changeThread, copyOf, mergePage, messageIds } from './threads';

/** `beforeRound` is for the request that follows. */
export type OlderMessages = { hasMore: boolean; beforeRound?: number };

export const nameOf = (address: string) =>
  useFriendsStore.getState().friends.find((friend) => friend.address === address)?.ilumoName;

const service = () => MessagingService.getInstance();
const olderThan = ({ beforeRound }: MessagePage) => ({ hasMore: !!beforeRound, beforeRound });

/** The newest messages of all, and on to what was read before: a conversation further back has no other way in. */
export async function fetchInbox(mailbox: Mailbox, pin?: string): Promise<void> {
  const { owner } = mailbox;
  const { readUpToRound: reach = 0 } = await mailbox.read();
  let newestRound: number | undefined;
  let beforeRound: number | undefined;
  do {
    const pair = await service().deriveMessagingKeyPair(owner, pin);
    const known = messageIds((await mailbox.read()).threads);
    const page = await service().fetchAllConversations(owner, pair, { known, beforeRound });
    await file(mailbox, page, true);
    newestRound ??= page.newestRound;
    beforeRound = page.beforeRound;
  } while (beforeRound && beforeRound > reach && !mailbox.isClosed);
  if (newestRound) await mailbox.change(() => ({ readUpToRound: newestRound }));
}

/** The newest page and, after a long absence, all that lies between it and what is held. */
export async function fetchNewest(
  mailbox: Mailbox,
  friend: string,
  pin?: string,
  limit?: number,
): Promise<OlderMessages> {
  const held = (await mailbox.read()).threads.get(friend);
  const reach =
    held?.readUpToRound ??
    held?.messages.map(({ confirmedRound, block }) => confirmedRound ?? block?.round).find(Boolean);
  // A few are enough only where what lies beneath is known to follow
  const newest = await fetchPage(mailbox, friend, undefined, pin, reach && limit);
  let page = newest;
  while (reach && page.beforeRound && page.beforeRound > reach)
    page = await fetchPage(mailbox, friend, page.beforeRound, pin);

  await mailbox.changeThreads((threads) =>
    changeThread(threads, friend, (thread) => {
      const readUpToRound = newest.newestRound;
      const isSame = thread.unreadCount === 0 && thread.readUpToRound === readUpToRound;
      if (isSame || thread.messages.length === 0) return thread;
      return { ...thread, unreadCount: 0, readUpToRound };
    }),
  );
  return olderThan(page);
}

/** Goes on until there is more to show, or nothing left: a page may hold only what is known, or own. */
export async function fetchOlder(
  mailbox: Mailbox,
  friend: string,
  beforeRound: number,
  pin?: string,
): Promise<OlderMessages> {
  let page = await fetchPage(mailbox, friend, beforeRound, pin);
  while (page.beforeRound && page.messages.length === 0)
    page = await fetchPage(mailbox, friend, page.beforeRound, pin);
  return olderThan(page);
}

async function fetchPage(
  mailbox: Mailbox,
  friend: string,
  beforeRound?: number,
  pin?: string,
  limit?: number,
): Promise<MessagePage> {
  const pair = await service().deriveMessagingKeyPair(mailbox.owner, pin);
  const known = messageIds((await mailbox.read()).threads);
  const options = { beforeRound, known, limit };
  const page = await service().fetchMessages(mailbox.owner, friend, pair, options);
  await file(mailbox, page, false);
  return page;
}

async function file(mailbox: Mailbox, page: MessagePage, isNews: boolean): Promise<void> {
  const before = (await mailbox.read()).threads;
  const settled = page.sent.filter((row) => copyOf(before, row)?.attempt);
  if (await mailbox.changeThreads((threads) => mergePage(threads, page, { isNews, nameOf })))
    for (const { id } of settled) await acknowledgeNote(id);
}
