import type { ChatMessage, MessageStatus } from '@/services/messaging/types';
import type { OlderMessages } from './fetching';
import type { MailboxContent } from './Mailbox';

/** Has the messages of one account at a time. */
export interface MessagesState extends MailboxContent {
  currentUserAddress?: string;
  /** Whether a fetch or a registration is running. */
  isLoading: boolean;
  isInitialized: boolean;
  /** Undefined until a lookup succeeds. */
  isKeyRegistered?: boolean;
  /** Its class tells which action to offer to the user. */
  lastError?: Error;
  pollingInterval?: ReturnType<typeof setInterval>;
  showHiddenThreads: boolean;
}

/** These work for any account, not only for the current one. They reject when its stored messages can't be read. */
export interface ThreadActions {
  addPendingMessage(owner: string, message: ChatMessage): Promise<void>;
  addMessage(owner: string, message: ChatMessage): Promise<void>;
  removePendingMessage(owner: string, id: string): Promise<void>;
  updateMessageStatus(owner: string, id: string, status: MessageStatus): Promise<void>;
  /**
   * Sends a pending message, which becomes "confirmed" or "failed". Rejects when it fails, unless the network may still
   * confirm it: see `deliveryStatus`.
   */
  deliverMessage(owner: string, id: string, pin?: string): Promise<void>;
  markThreadAsRead(owner: string, friend: string): Promise<void>;
  hideThread(owner: string, friend: string): Promise<void>;
  unhideThread(owner: string, friend: string): Promise<void>;
}

export interface MessagesStore extends MessagesState, ThreadActions {
  initialize(): void;
  /** Shows the stored messages of the account, without a key or the network. Failures are in `lastError`. */
  showAccount(owner: string): Promise<void>;
  /** Never rejects: undefined when the lookup fails. */
  checkKeyRegistration(owner: string): Promise<boolean | undefined>;
  /** Returns the transaction id. */
  registerMessagingKey(owner: string, pin?: string): Promise<string>;
  /**
   * This and `fetchThreadMessages` switch to the account. Failures are in `lastError`. With `asksChain` it also finds
   * messages that the back end doesn't have yet.
   */
  fetchAllThreads(owner: string, pin?: string, asksChain?: boolean): Promise<void>;
  fetchThreadMessages(owner: string, friend: string, pin?: string): Promise<OlderMessages>;
  /** Called regularly while a chat is open, so it never asks the user for a PIN. New messages count as unread. */
  fetchNewMessages(owner: string): Promise<void>;
  /** After a failure `hasMore` is false, and `beforeRound` is set for a retry. */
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
