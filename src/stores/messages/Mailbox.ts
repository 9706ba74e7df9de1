import { appStorage, type DataKey } from '@/platform/storage/appStorage';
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
  /** Up to this round nothing that the account wrote or was written is missing among the threads. */
  readUpToRound?: number;
}

/**
 * One account's messages, in memory and in the store. Every change waits for what was stored, and for the
 * changes before it. Work that takes long holds on to the mailbox it began with: its answer then reaches
 * that account, whichever is shown by now, or nobody when the account has gone.
 */
export class Mailbox {
  private mail?: MailboxContent;
  /** What the store is known to hold; a write that failed is made up for with the next change. */
  private stored: Partial<MailboxContent> = {};
  private readonly seal: MessageCipher;
  private readonly packs: MessagePacks;
  isClosed = false;

  constructor(
    readonly owner: string,
    private readonly onChange: (mail: MailboxContent) => void,
  ) {
    this.seal = new MessageCipher(owner);
    this.packs = new MessagePacks(owner, this.seal);
  }

  read(): Promise<MailboxContent> {
    return runExclusive(() => this.load());
  }

  /** Gives whether the result is safely stored. Fails when what was stored can't be read: that stays as it is. */
  change(change: (mail: MailboxContent) => Partial<MailboxContent>): Promise<boolean> {
    return runExclusive(async () => {
      const before = await this.load();
      if (this.isClosed) return false;
      const mail = (this.mail = { ...before, ...change(before) });
      this.onChange(mail);
      return this.save(mail);
    });
  }

  changeThreads(change: (threads: Threads) => Threads): Promise<boolean> {
    return this.change(({ threads }) => ({ threads: change(threads) }));
  }

  /** Settles once nothing is being written any more. */
  close(): Promise<void> {
    this.isClosed = true;
    return runExclusive(async () => (this.mail = undefined));
  }

  private async load(): Promise<MailboxContent> {
    if (this.isClosed) return { threads: new Map(), hiddenThreads: new Set() };
    if (this.mail) return this.mail;
    const keys = getStorageKeys(this.owner);
    const text = (await appStorage.getItem(keys.threads)) ?? '{}';
    const hiddenText = (await appStorage.getItem(keys.hidden)) ?? '[]';
    const hiddenThreads = parseJson(hiddenText, (list: string[]) => new Set(list.map(String)));
    const threads = await readThreads(text, this.packs, this.seal).catch((cause) => {
      throw cause instanceof MessagesLockedError ? cause : unreadable(cause);
    });
    if (!hiddenThreads) throw unreadable();
    const readUpToRound = Number(await appStorage.getItem(keys.round)) || undefined;
    this.mail = { threads, hiddenThreads, readUpToRound };
    this.stored = { hiddenThreads, readUpToRound };
    await this.save(this.mail, text);
    return this.mail;
  }

  private async save(mail: MailboxContent, storedText?: string): Promise<boolean> {
    const { threads, hiddenThreads, readUpToRound } = mail;
    const keys = getStorageKeys(this.owner);
    const entries: [DataKey, string][] = [];
    let isSealed = true;
    try {
      if (threads !== this.stored.threads) {
        const written = await writeThreads(threads, this.packs, this.seal);
        isSealed = written.isSealed;
        if (written.text !== storedText) entries.push([keys.threads, written.text]);
      }
      if (hiddenThreads !== this.stored.hiddenThreads)
        entries.push([keys.hidden, JSON.stringify([...hiddenThreads])]);
      if (readUpToRound !== this.stored.readUpToRound)
        entries.push([keys.round, String(readUpToRound)]);
      if (this.isClosed) return false; // since it was encrypted
      if (entries.length > 0) await appStorage.multiSet(entries);
      // What could not be encrypted yet is written again with the next change
      this.stored = isSealed ? mail : { hiddenThreads, readUpToRound };
      return true;
    } catch (error) {
      console.error('[MessagesStore] Failed to store messages:', error);
      return false;
    }
  }
}

const unreadable = (cause?: unknown) => new UnreadableMessagesError(undefined, { cause });
