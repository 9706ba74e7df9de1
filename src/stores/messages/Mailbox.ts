import { appStorage } from '@/platform/storage/appStorage';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';
import { type HeldMessage, type MessageThread, type Threads, withMessages } from './threads';

export interface Mail {
  threads: Threads;
  hiddenThreads: ReadonlySet<string>;
}

const queued = taskQueue();

/**
 * One account's messages, in memory and in the store. Every change waits for what was stored, and for the
 * changes before it. Work that takes long holds on to the mailbox it began with: its answer then reaches
 * that account, whichever is shown by now, or nobody when the account has gone.
 */
export class Mailbox {
  private mail?: Mail;
  /** What the store is known to hold; a write that failed is made up for with the next change. */
  private stored: Partial<Mail> = {};
  isClosed = false;

  constructor(
    readonly owner: string,
    private readonly onChange: (mail: Mail) => void,
  ) {}

  read(): Promise<Mail> {
    return queued(() => this.load());
  }

  /** Gives whether the result is safely stored. Fails when what was stored can't be read: that stays as it is. */
  change(change: (mail: Mail) => Partial<Mail>): Promise<boolean> {
    return queued(async () => {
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
    return queued(async () => (this.mail = undefined));
  }

  private get keys() {
    return { threads: `@messages/${this.owner}`, hidden: `@messages/hidden/${this.owner}` };
  }

  private async load(): Promise<Mail> {
    if (this.isClosed) return { threads: new Map(), hiddenThreads: new Set() };
    if (this.mail) return this.mail;
    const text = (await appStorage.getItem(this.keys.threads)) ?? '{}';
    const hiddenText = (await appStorage.getItem(this.keys.hidden)) ?? '[]';
    const threads = parseJson(text, readThreads);
    const hiddenThreads = parseJson(hiddenText, (list: string[]) => new Set(list.map(String)));
    if (!threads || !hiddenThreads)
      throw new Error('The messages stored on this phone cannot be read.');
    this.mail = { threads, hiddenThreads };
    this.stored = writeThreads(threads) === text ? this.mail : { hiddenThreads };
    await this.save(this.mail);
    return this.mail;
  }

  private async save(mail: Mail): Promise<boolean> {
    const { threads, hiddenThreads } = mail;
    const entries: [string, string][] = [];
    if (threads !== this.stored.threads) entries.push([this.keys.threads, writeThreads(threads)]);
    if (hiddenThreads !== this.stored.hiddenThreads)
      entries.push([this.keys.hidden, JSON.stringify([...hiddenThreads])]);
    try {
      if (entries.length > 0) await appStorage.multiSet(entries);
      this.stored = mail;
      return true;
    } catch (error) {
      console.error('[MessagesStore] Failed to store messages:', error);
      return false;
    }
  }
}

const writeThreads = (threads: Threads) =>
  JSON.stringify(Object.fromEntries([...threads].filter(([, { messages }]) => messages.length)));

function readThreads(stored: Record<string, MessageThread>): Threads {
  if (typeof stored !== 'object' || Array.isArray(stored)) throw new Error('Not a set of threads');
  return new Map(
    Object.entries(stored).map(([address, thread]) => [
      address,
      withMessages(thread, thread.messages.map(interrupted)),
    ]),
  );
}

/** Nobody is sending it any more: it waits for a retry. */
const interrupted = (message: HeldMessage): HeldMessage =>
  message.status === 'pending' ? { ...message, status: 'failed' } : message;
