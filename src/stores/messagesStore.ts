/*
 * Holds the conversations of one account and mirrors the content of that account's mailbox into a
 * zustand store. Full reads go through a wrapper that makes the given owner the shown account,
 * runs the work on its mailbox and records progress and failure. Mailbox changes come back through
 * a callback, which also renews the total in the separate unread count. An answer for an owner who
 * is no longer shown leaves the state alone, so a slow one can't mix two accounts. A timer can
 * repeat the inbox read, and it skips its turn while a load runs, the app is locked or no key is
 * cached.
 */
import { create } from 'zustand';
import { useShallow } from 'zustand/react/shallow';

import { getCachedKeyPair } from '@/services/keyStore/messagingKeys';
import { MessagingService } from '@/services/messaging/MessagingService';
import { MessagesLockedError } from '@/services/messaging/storage/MessageCipher';
import { AuthenticationRequiredError } from '@/services/model/errors';
import { toError } from '@/utils/errors/errorCauses';
import { isLocked } from './auth/lockState';
import { fetchInbox, fetchNewest, fetchOlder } from './messages/fetching';
import type { MailboxContent, Mailbox } from './messages/Mailbox';
import { mailboxes } from './messages/mailboxes';
import { threadActions } from './messages/threadActions';
import type { MessagesState, MessagesStore } from './messages/types';
import { unreadCount } from './messages/unreadCount';

const POLL_INTERVAL_MS = 30_000;

/**
 * The same Map and Set objects serve the initial state and later resets, so they must be replaced
 * and not changed in place.
 */
const nobodys = {
  threads: new Map(),
  hiddenThreads: new Set(),
  progress: { readUpTo: 0 },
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

  // Threads and the unread total must change together. Setting the threads alone would leave the
  // old total on the first screen.
  function show(state: MailboxContent & Partial<MessagesState>): void {
    set(state);
    const threads = [...state.threads.values()];
    // Hidden threads count too: unread counts of 2 and 3 give 5, even if the second thread is
    // hidden. An empty map gives 0.
    unreadCount.setState(threads.reduce((sum, thread) => sum + thread.unreadCount, 0));
  }

  const mailboxOf = mailboxes({
    onChange: (owner, mail) => isShown(owner) && show(mail),
    onClear(owner) {
      // Without an owner the reset concerns whichever account is shown. If another account is
      // cleared, the shown one stays as it is.
      if (owner && !isShown(owner)) return;
      // The timer goes first, because a later tick could make the cleared owner the shown account
      // again.
      get().stopPolling();
      show(nobodys);
    },
  });

  /** An answer that comes after another account was chosen says nothing about that one. */
  function setFor({ owner, isClosed }: Mailbox, state: Partial<MessagesState>): void {
    // Both conditions are read when the answer arrives. A mailbox closed during the wait writes
    // nothing, even if its owner is still shown.
    if (isShown(owner) && !isClosed) set(state);
  }

  function switchTo(owner: string): Mailbox {
    // A change of account replaces threads, progress and error in one step. For the account
    // already shown nothing is reset, so its threads stay visible while a read runs.
    if (!isShown(owner)) show({ ...nobodys, currentUserAddress: owner });
    return mailboxOf(owner);
  }

  /** An earlier failure goes at once, which shows that a retry runs, or stays until this is done. */
  async function loading<T>(
    owner: string,
    work: (mailbox: Mailbox) => Promise<T>,
    lastError?: Error,
  ): Promise<T> {
    // Must come before the loading flag is set, since a change of account resets that flag to
    // false.
    const mailbox = switchTo(owner);
    set({ isLoading: true, lastError });
    try {
      const result = await work(mailbox);
      setFor(mailbox, { lastError: undefined });
      return result;
    } catch (error) {
      setFor(mailbox, { lastError: toError(error) });
      // The state already holds the error. It is thrown again so that the caller can choose
      // between a fallback value and a rejection.
      throw error;
    } finally {
      setFor(mailbox, { isLoading: false });
    }
  }

  /** What a timer begins must not raise the prompt for a finger or face: people ask for that themselves. */
  function isKeyHeld(owner: string): boolean {
    // Looks only in the cache. Without a cached key, the error in the state is what tells the user
    // to authenticate.
    if (getCachedKeyPair(owner)) return true;
    setFor(mailboxOf(owner), { lastError: new AuthenticationRequiredError() });
    return false;
  }

  /** The first time it reads all there is, which may take longer than the pause between two. */
  const catchingUp = new Set<Mailbox>();
  // Changes nothing. It is used for the read that comes with a change, and open expects it to
  // reject with MessagesLockedError while the texts can't be opened.
  const load = (mailbox: Mailbox) => mailbox.change((mail) => mail);

  /** A phone's own backup brings the messages back without the key that opens their texts. */
  async function open(mailbox: Mailbox, pin?: string): Promise<void> {
    try {
      await load(mailbox);
    } catch (error) {
      // Only locked texts justify deriving the key. Other failures go straight to the caller, as
      // does a failure of the second load, so there is no endless retry.
      if (!(error instanceof MessagesLockedError)) throw error;
      await service().deriveMessagingKeyPair(mailbox.owner, pin);
      await load(mailbox);
    }
  }

  async function check(mailbox: Mailbox): Promise<boolean> {
    const isKeyRegistered = await service().isKeyRegistered(mailbox.owner);
    setFor(mailbox, { isKeyRegistered });
    return isKeyRegistered;
  }

  // Resolves even on failure, after the error has reached the state. An account without a
  // registered key ends early, which counts as success and clears the earlier error.
  const readInbox = (owner: string, pin?: string, asksChain = false, earlierError?: Error) =>
    loading(
      owner,
      async (mailbox) => {
        await open(mailbox, pin);
        if (!(await check(mailbox))) return;
        await fetchInbox(mailbox, pin, asksChain);
        await check(mailbox); // now with the account's own key to compare
      },
      earlierError,
    ).catch(logged);

  // Returns undefined, so a caught promise resolves without a value. Callers that owe a result add
  // their own fallback.
  function logged(error: unknown): undefined {
    console.warn('[MessagesStore] Failed to read:', error);
  }

  return {
    ...nobodys,
    ...threadActions(mailboxOf),
    isInitialized: false,
    initialize: () => set({ isInitialized: true }),
    // Doesn't derive a key, unlike a full read: a locked mailbox ends as lastError.
    showAccount: async (owner) => void (await loading(owner, load).catch(logged)),
    // Uses the mailbox without switching to it, so asking about another account doesn't change the
    // screen.
    checkKeyRegistration: (owner) => check(mailboxOf(owner)).catch(logged),

    // A failure here reaches the caller as a rejection, in addition to lastError.
    registerMessagingKey: (owner, pin) =>
      loading(owner, async (mailbox) => {
        const id = await service().registerKey(owner, pin);
        setFor(mailbox, { isKeyRegistered: true });
        return id;
      }),

    fetchAllThreads: (owner, pin, asksChain) => readInbox(owner, pin, asksChain),

    fetchThreadMessages: (owner, friend, pin) =>
      loading(owner, async (mailbox) => {
        await open(mailbox, pin);
        return fetchNewest(mailbox, friend, pin);
      }).catch((error) => {
        logged(error);
        return { hasMore: false };
      }),

    async fetchNewMessages(owner) {
      if (!isKeyHeld(owner)) return;
      const mailbox = mailboxOf(owner);
      // A second call during a running one returns at once. The entry belongs to the mailbox
      // object, not the address, so a new mailbox of the same owner isn't held back by an old one.
      if (catchingUp.has(mailbox)) return;
      catchingUp.add(mailbox);
      await fetchInbox(mailbox)
        .then(() => setFor(mailbox, { lastError: undefined }))
        .catch(logged)
        .finally(() => catchingUp.delete(mailbox));
    },

    fetchOlderMessages: (owner, friend, beforeRound, pin) =>
      fetchOlder(switchTo(owner), friend, beforeRound, pin).catch((error) => {
        // The caller gets its own beforeRound back, so it keeps its place in the history.
        logged(error);
        return { hasMore: false, beforeRound };
      }),

    toggleShowHiddenThreads: () => set({ showHiddenThreads: !get().showHiddenThreads }),

    startPolling(owner, intervalMs = POLL_INTERVAL_MS) {
      // Ensures that one timer at most runs. The first poll comes after a full interval, not at
      // once.
      get().stopPolling();
      function poll(): void {
        // Read anew at each tick. The key is checked last because that check can write an error,
        // which a locked app or a running load must not cause. The earlier error is passed on so
        // that it stays visible until the read succeeds.
        const { isLoading, lastError } = get();
        if (!isLoading && !isLocked() && isKeyHeld(owner))
          void readInbox(owner, undefined, false, lastError);
      }
      set({ pollingInterval: setInterval(poll, intervalMs) });
    },

    stopPolling() {
      // Clearing an undefined timer does nothing, so this may be called when no polling runs.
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

/**
 * Counts hidden addresses that have a thread: with A and B hidden and threads for A and C, the
 * result is 1.
 */
export const useHiddenThreadsCount = () =>
  useMessagesStore(
    ({ threads, hiddenThreads }) => [...hiddenThreads].filter((one) => threads.has(one)).length,
  );

export const useShowHiddenThreads = () => useMessagesStore((state) => state.showHiddenThreads);
