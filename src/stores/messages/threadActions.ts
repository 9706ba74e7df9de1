import type { ChatMessage } from '@/services/messaging/types';
import { deliver } from './delivery';
import type { Mailbox } from './Mailbox';
import { addMessages, changeMessage, changeThread, type Threads } from './threads';
import type { ThreadActions } from './types';

export function threadActions(mailboxOf: (owner: string) => Mailbox): ThreadActions {
  async function change(owner: string, to: (threads: Threads) => Threads): Promise<void> {
    await mailboxOf(owner).changeThreads(to);
  }

  const add = (owner: string, message: ChatMessage) =>
    change(owner, (threads) => addMessages(threads, [message], true));

  const setHidden = (isHidden: boolean) => async (owner: string, friend: string) => {
    await mailboxOf(owner).change(({ hiddenThreads }) => {
      const others = [...hiddenThreads].filter((address) => address !== friend);
      return { hiddenThreads: new Set(isHidden ? [...others, friend] : others) };
    });
  };

  return {
    addPendingMessage: add,
    addMessage: add,
    removePendingMessage: (owner, id) =>
      change(owner, (threads) => changeMessage(threads, id, () => undefined)),
    updateMessageStatus: (owner, id, status) =>
      change(owner, (threads) => changeMessage(threads, id, (message) => ({ ...message, status }))),
    deliverMessage: (owner, id, pin) => deliver(mailboxOf(owner), id, pin),
    markThreadAsRead: (owner, friend) =>
      change(owner, (threads) =>
        changeThread(threads, friend, (thread) =>
          thread.unreadCount > 0 ? { ...thread, unreadCount: 0 } : thread,
        ),
      ),
    hideThread: setHidden(true),
    unhideThread: setHidden(false),
  };
}
