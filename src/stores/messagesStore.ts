import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import { MessagingService } from '@/services/messaging/MessagingService';
import { SealedMailError } from '@/services/messaging/storage/TextSeal';
import { errorMessage } from '@/utils/errors/errorMessage';
import { isLocked } from './auth/lockState';
import { fetchInbox, fetchNewest, fetchOlder } from './messages/fetching';
import type { Mail, Mailbox } from './messages/Mailbox';
import { mailboxes } from './messages/mailboxes';
import { threadActions } from './messages/threadActions';
import type { MessagesState, MessagesStore } from './messages/types';
import { unreadCount } from './messages/unreadCount';

const POLL_INTERVAL_MS = 30_000;

const nobodys = {
  threads: new Map(),
  hiddenThreads: new Set(),
  currentUserAddress: undefined,
  isLoading: false,
  isKeyRegistered: undefined,
  lastError: undefined,
  showHiddenThreads: false,
} satisfies Partial<MessagesState>;

/** The conversations of one account at a time, the sender's own copies among them. */
export const useMessagesStore = create<MessagesStore>()((set, get) => {
  const service = () => MessagingService.getInstance();
  const isShown = (owner: string) => get().currentUserAddress === owner;

  function show(state: Mail & Partial<MessagesState>): void {
    set(state);
    const threads = [...state.threads.values()];
    unreadCount.setState(threads.reduce((sum, thread) => sum + thread.unreadCount, 0));
  }

  const mailboxOf = mailboxes({
    onChange: (owner, mail) => isShown(owner) && show(mail),
    onForgotten(owner) {
      if (owner && !isShown(owner)) return;
      get().stopPolling();
      show(nobodys);
    },
  });

  /** An answer that comes after another account was chosen says nothing about that one. */
  function setFor({ owner, isClosed }: Mailbox, state: Partial<MessagesState>): void {
    if (isShown(owner) && !isClosed) set(state);
  }

  function switchTo(owner: string): Mailbox {
    if (!isShown(owner)) show({ ...nobodys, currentUserAddress: owner });
    return mailboxOf(owner);
  }

  async function loading<T>(owner: string, work: (mailbox: Mailbox) => Promise<T>): Promise<T> {
    const mailbox = switchTo(owner);
    set({ isLoading: true, lastError: undefined });
    try {
      return await work(mailbox);
    } catch (error) {
      setFor(mailbox, { lastError: errorMessage(error) });
      throw error;
    } finally {
      setFor(mailbox, { isLoading: false });
    }
  }

  const load = (mailbox: Mailbox) => mailbox.change((mail) => mail);

  async function open(mailbox: Mailbox, pin?: string): Promise<void> {
    try {
      await load(mailbox);
    } catch (error) {
      if (!(error instanceof SealedMailError)) throw error;
      await service().deriveMessagingKeyPair(mailbox.owner, pin);
      await load(mailbox);
    }
  }

  async function check(mailbox: Mailbox): Promise<boolean> {
    const isKeyRegistered = await service().isKeyRegistered(mailbox.owner);
    setFor(mailbox, { isKeyRegistered });
    return isKeyRegistered;
  }

  function logged(error: unknown): undefined {
    console.warn('[MessagesStore] Failed to read:', error);
  }

  return {
    ...nobodys,
    ...threadActions(mailboxOf),
    isInitialized: false,
    initialize: () => set({ isInitialized: true }),
    showAccount: async (owner) => void (await loading(owner, load).catch(logged)),
    checkKeyRegistration: (owner) => check(mailboxOf(owner)).catch(logged),

    registerMessagingKey: (owner, pin) =>
      loading(owner, async (mailbox) => {
        const id = await service().registerKey(owner, pin);
        setFor(mailbox, { isKeyRegistered: true });
        return id;
      }),

    fetchAllThreads: (owner, pin) =>
      loading(owner, async (mailbox) => {
        await open(mailbox, pin);
        if (!(await check(mailbox))) return;
        await fetchInbox(mailbox, pin);
        await check(mailbox); // now with the account's own key to compare
      }).catch(logged),

    fetchThreadMessages: (owner, friend, pin) =>
      loading(owner, async (mailbox) => {
        await open(mailbox, pin);
        return fetchNewest(mailbox, friend, pin);
      }).catch((error) => {
        logged(error);
        return { hasMore: false };
      }),

    fetchOlderMessages: (owner, friend, beforeRound, pin) =>
      fetchOlder(switchTo(owner), friend, beforeRound, pin).catch((error) => {
        logged(error);
        return { hasMore: false, beforeRound };
      }),

    toggleShowHiddenThreads: () => set({ showHiddenThreads: !get().showHiddenThreads }),

    startPolling(owner, intervalMs = POLL_INTERVAL_MS) {
      get().stopPolling();
      // Behind the lock screen a poll could raise the prompt for a finger or face
      const poll = () => isLocked() || void get().fetchAllThreads(owner);
      set({ pollingInterval: setInterval(poll, intervalMs) });
    },

    stopPolling() {
      clearInterval(get().pollingInterval);
      set({ pollingInterval: undefined });
    },
  };
});

export const useThread = (friend: string) => useMessagesStore(({ threads }) => threads.get(friend));

/** Newest first, the hidden ones only while those are shown. */
export const useSortedThreads = () =>
  useMessagesStore(
    useShallow(({ threads, hiddenThreads, showHiddenThreads }) =>
      [...threads.values()]
        .filter(({ friendAddress }) => showHiddenThreads || !hiddenThreads.has(friendAddress))
        .sort((a, b) => b.lastMessageTimestamp - a.lastMessageTimestamp),
    ),
  );

export const useHiddenThreadsCount = () =>
  useMessagesStore(
    ({ threads, hiddenThreads }) => [...hiddenThreads].filter((one) => threads.has(one)).length,
  );

export const useShowHiddenThreads = () => useMessagesStore((state) => state.showHiddenThreads);
