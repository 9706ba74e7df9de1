import { generalStorage, type DataKey } from '@/platform/storage/generalStorage';
import { getStorageKeys, runExclusive } from '@/services/messaging/storage/messageStorage';
import { MessagesLockedError, MessageCipher } from '@/services/messaging/storage/MessageCipher';
import { parseJson } from '@/utils/json/parseJson';
import { MessagePacks } from './MessagePacks';
import { readThreads, writeThreads } from './storedThreads';
import type { Threads } from './threads';

export class UnreadableMessagesError extends Error {
  override name = 'UnreadableMessagesError';
  override message = 'The messages stored on this phone cannot be read.';
}

export interface MailboxContent {
  threads: Threads;
  hiddenThreads: ReadonlySet<string>;
  progress: Progress;
}

/** In rounds. */
export interface Progress {
  /** `threads` has all messages from and to the account up to this round. */
  readUpTo: number;
  /** Set if the last reading was interrupted: it had all messages from this round on, up to `reached`. */
  readFrom?: number;
  reached?: number;
}

/**
 * The messages of one account, in memory and in the storage. Changes run one after the other. An operation must keep
 * the mailbox that it started with, so that its result belongs to the right account even if another one is shown by
 * then, and is dropped if the account was deleted.
 */
export class Mailbox {
  private content?: MailboxContent;
  /** What was written successfully. The next change writes everything that differs, including what failed before. */
  private stored: Partial<MailboxContent> = {};
  private readonly cipher: MessageCipher;
  private readonly packs: MessagePacks;
  isClosed = false;

  constructor(
    readonly owner: string,
    private readonly onChange: (content: MailboxContent) => void,
  ) {
    this.cipher = new MessageCipher(owner);
    this.packs = new MessagePacks(owner, this.cipher);
  }

  read(): Promise<MailboxContent> {
    return runExclusive(() => this.load());
  }

  /**
   * Returns whether the result was stored. Rejects when the stored messages can't be read, and doesn't overwrite them.
   */
  change(change: (content: MailboxContent) => Partial<MailboxContent>): Promise<boolean> {
    return runExclusive(async () => {
      const before = await this.load();
      if (this.isClosed) return false;
      const content = (this.content = { ...before, ...change(before) });
      this.onChange(content);
      return this.save(content);
    });
  }

  changeThreads(change: (threads: Threads) => Threads): Promise<boolean> {
    return this.change(({ threads }) => ({ threads: change(threads) }));
  }

  /** Resolves after all writes have finished. */
  close(): Promise<void> {
    this.isClosed = true;
    return runExclusive(async () => (this.content = undefined));
  }

  private async load(): Promise<MailboxContent> {
    if (this.isClosed)
      return { threads: new Map(), hiddenThreads: new Set(), progress: { readUpTo: 0 } };
    if (this.content) return this.content;
    const keys = getStorageKeys(this.owner);
    const text = (await generalStorage.getItem(keys.threads)) ?? '{}';
    const hiddenText = (await generalStorage.getItem(keys.hidden)) ?? '[]';
    const hiddenThreads = parseJson(hiddenText, (list: string[]) => new Set(list.map(String)));
    const threads = await readThreads(text, this.packs, this.cipher).catch((cause) => {
      throw cause instanceof MessagesLockedError ? cause : unreadable(cause);
    });
    if (!hiddenThreads) throw unreadable();
    const rounds = (await generalStorage.getItem(keys.round)) ?? '';
    const [readUpTo = 0, readFrom, reached] = rounds.split(' ').map((round) => Number(round) || 0);
    const progress = { readUpTo, readFrom, reached };
    this.content = { threads, hiddenThreads, progress };
    this.stored = { hiddenThreads, progress };
    await this.save(this.content, text);
    return this.content;
  }

  private async save(content: MailboxContent, storedText?: string): Promise<boolean> {
    const { threads, hiddenThreads, progress } = content;
    const keys = getStorageKeys(this.owner);
    const entries: [DataKey, string][] = [];
    let isEncrypted = true;
    try {
      if (threads !== this.stored.threads) {
        const written = await writeThreads(threads, this.packs, this.cipher);
        isEncrypted = written.isEncrypted;
        if (written.text !== storedText) entries.push([keys.threads, written.text]);
      }
      if (hiddenThreads !== this.stored.hiddenThreads)
        entries.push([keys.hidden, JSON.stringify([...hiddenThreads])]);
      if (progress !== this.stored.progress) {
        const { readUpTo, readFrom, reached } = progress;
        entries.push([keys.round, readFrom ? `${readUpTo} ${readFrom} ${reached}` : `${readUpTo}`]);
      }
      if (this.isClosed) return false; // it may have been closed during the encryption
      if (entries.length > 0) await generalStorage.multiSet(entries);
      // Threads that could not be encrypted yet are written again with the next change
      this.stored = isEncrypted ? content : { hiddenThreads, progress };
      return true;
    } catch (error) {
      console.error('[MessagesStore] Failed to store messages:', error);
      return false;
    }
  }
}

const unreadable = (cause?: unknown) => new UnreadableMessagesError(undefined, { cause });
