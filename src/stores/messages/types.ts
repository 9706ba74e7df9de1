import type { ChatMessage, MessageStatus } from '@/services/messaging/types';
import type { OlderMessages } from './fetching';
import type { MailboxContent } from './Mailbox';

/** What is shown, which is one account's at a time. */
export interface MessagesState extends MailboxContent {
  currentUserAddress?: string;
  /** A fetch or a registration runs. */
  isLoading: boolean;
  isInitialized: boolean;
  /** Absent until it is known: services that don't answer have not said no. */
  isKeyRegistered?: boolean;
  /** Its class tells what would help. */
  lastError?: Error;
  pollingInterval?: ReturnType<typeof setInterval>;
  showHiddenThreads: boolean;
}

/**
 * Each names the account that it is for, shown or not. They fail when its stored messages can't be read.
 */
export interface ThreadActions {
  addPendingMessage(owner: string, message: ChatMessage): Promise<void>;
  addMessage(owner: string, message: ChatMessage): Promise<void>;
  removePendingMessage(owner: string, id: string): Promise<void>;
  updateMessageStatus(owner: string, id: string, status: MessageStatus): Promise<void>;
  /** Sends a pending message, which ends as confirmed or, with the failure passed on, as failed. */
  deliverMessage(owner: string, id: string, pin?: string): Promise<void>;
  markThreadAsRead(owner: string, friend: string): Promise<void>;
  hideThread(owner: string, friend: string): Promise<void>;
  unhideThread(owner: string, friend: string): Promise<void>;
}

export interface MessagesStore extends MessagesState, ThreadActions {
  initialize(): void;
  /** Shows what is stored for the account; needs no key and no network. A failure ends in `lastError`. */
  showAccount(owner: string): Promise<void>;
  /** Never fails: nothing when it can't be told. */
  checkKeyRegistration(owner: string): Promise<boolean | undefined>;
  /** Gives the transaction's id. */
  registerMessagingKey(owner: string, pin?: string): Promise<string>;
  /** These two show the account, and a failure ends in `lastError`. */
  fetchAllThreads(owner: string, pin?: string): Promise<void>;
  fetchThreadMessages(owner: string, friend: string, pin?: string): Promise<OlderMessages>;
  /** For an open chat, time and again, so nobody is asked for a key: what comes in is news. */
  fetchNewMessages(owner: string): Promise<void>;
  /** After a failure `hasMore` is false, and `beforeRound` is still there for another try. */
  fetchOlderMessages(
    owner: string,
    friend: string,
    beforeRound: number,
    pin?: string,
  ): Promise<OlderMessages>;
  toggleShowHiddenThreads(): void;
  startPolling(owner: string, intervalMs?: number): void;
  stopPolling(): void;
}
