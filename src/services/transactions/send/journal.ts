import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';
import { type SendOutcome, wasSent } from './outcome';

const KEY = 'zun_send_journal';
/** How long a seen entry is kept. Every transaction expires much earlier. */
const SEEN_ENTRY_TTL_MS = 24 * 3_600_000;

export interface JournalEntry {
  /** Two requests have the same key only if they ask for the same. */
  key: string;
  /** The sender. */
  address: string;
  transactionId: string;
  /** The signed transactions in Base64, in group order, so that they can be submitted again without signing again. */
  signed: string[];
  /** When it was first submitted, in ms since the epoch. */
  sentAt: number;
  summary?: string;
  /** "taken": accepted by a node. "seen": the user has seen that it was sent. */
  state: 'submitted' | 'taken' | 'confirmed' | 'seen';
  /** The user has seen that it was sent, but it isn't known to be confirmed yet. */
  isOpen?: true;
  /** Once this one was seen, an equal request is a new payment, even if this one isn't confirmed. */
  isRepeated?: true;
  /** The number of equal payments that were finished when this one was made. It is part of the lease. */
  turn?: number;
}

/** Swaps of an account share one key, and so do its claims: equal requests also have the same summary. */
export type RequestIdentity = Pick<JournalEntry, 'key' | 'summary'>;

const isEqual = (entry: JournalEntry, { key, summary }: RequestIdentity) =>
  entry.key === key && entry.summary === summary;

/** Always the latest state, even if it could not be stored. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const runExclusive = taskQueue();

/**
 * Records all transactions that the wallet submits. An entry is stored before anything is sent. If the same request is
 * made again, the entry's transaction is finished instead of creating a new one, until the user has seen that it was
 * confirmed, or has chosen to send another one.
 */
export const journal = {
  /** The entry that a repeated request has to finish. */
  async findUnsettled(request: RequestIdentity): Promise<JournalEntry | undefined> {
    // The latest one, as expired entries that the user has seen as sent may be listed before it
    return (await runExclusive(read)).findLast((entry) =>
      entry.state === 'seen'
        ? entry.isOpen && !entry.isRepeated && isEqual(entry, request)
        : entry.key === request.key,
    );
  },

  /**
   * The `turn` for the next transaction of this request. Through the lease, the chain accepts only one for each turn.
   */
  async nextTurn(request: RequestIdentity): Promise<number> {
    const equal = (await runExclusive(read)).filter((entry) => isEqual(entry, request));
    const isFinished = (entry: JournalEntry) =>
      entry.isRepeated || (entry.state === 'seen' && !entry.isOpen);
    return Math.max(0, ...equal.map((entry) => (entry.turn ?? 0) + (isFinished(entry) ? 1 : 0)));
  },

  /** Tries again if the last write failed. False if the latest changes would be lost by a restart of the app. */
  async isStored(): Promise<boolean> {
    if (!isStored) await change((all) => all);
    return isStored;
  },

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await runExclusive(read)).find((entry) => entry.transactionId === id);
  },

  /** What the account has submitted and isn't known to be confirmed. */
  async findOpen(address: string): Promise<JournalEntry[]> {
    const ofAccount = (await runExclusive(read)).filter((entry) => entry.address === address);
    return ofAccount.filter((entry) => isUnconfirmed(entry) || (entry.isOpen && isRelevant(entry)));
  },

  add: (entry: JournalEntry) =>
    change((all) => [
      ...all.filter((other) => isRelevant(other) && other.transactionId !== entry.transactionId),
      entry,
    ]),

  advance: (id: string, state: JournalEntry['state']) =>
    change((all) =>
      all.map((entry) => {
        if (entry.transactionId !== id) return entry;
        if (entry.state !== 'seen')
          return {
            ...entry,
            state,
            ...(state === 'seen' && isUnconfirmed(entry) && { isOpen: true }),
          };
        // The user has only seen that it was sent, not that it was confirmed
        return state === 'confirmed' && entry.isOpen
          ? { ...entry, state: entry.isRepeated ? 'seen' : state, isOpen: undefined }
          : entry;
      }),
    ),

  /** The user has seen it, and the next equal request is a new payment. */
  repeat: (id: string) =>
    change((all) =>
      all.map((entry) =>
        entry.transactionId === id
          ? {
              ...entry,
              state: 'seen',
              isRepeated: true,
              isOpen: isUnconfirmed(entry) || entry.isOpen || undefined,
            }
          : entry,
      ),
    ),

  /** For entries whose effect a later transaction has undone: an equal request is a new one. */
  settle: (isUndone: (entry: JournalEntry) => boolean) =>
    change((all) =>
      all.map((entry) =>
        isUndone(entry) ? { ...entry, state: 'seen', isOpen: undefined } : entry,
      ),
    ),

  /** Keeps an entry that the user has seen as sent but not as confirmed, so that it can be shown as expired. */
  remove: (id: string) =>
    change((all) => all.filter((entry) => entry.transactionId !== id || entry.isOpen)),

  forgetAccount: (address: string) =>
    change((all) => all.filter((entry) => entry.address !== address)),

  clear: () =>
    runExclusive(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

/**
 * Records that the user has seen this outcome. If it was confirmed, an equal request is a new payment from now on;
 * otherwise an equal request shows the outcome again. Screens use `useOutcomeSeen` and `showOutcome` instead, which
 * take into account that the app may be locked.
 */
export async function acknowledgeOutcome(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.advance(outcome.transactionId, 'seen');
}

/** For "Send Again", which the user can choose when told that an equal payment was already sent. */
export async function sendAnother(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.repeat(outcome.transactionId);
}

const isUnconfirmed = ({ state }: JournalEntry) => state === 'submitted' || state === 'taken';

const isRelevant = ({ state, sentAt }: JournalEntry) =>
  state !== 'seen' || Date.now() - sentAt < SEEN_ENTRY_TTL_MS;

/** A failed write doesn't stop the payment: the entries in memory still prevent duplicates until the app is closed. */
const change = (update: (all: JournalEntry[]) => JournalEntry[]): Promise<void> =>
  runExclusive(async () => {
    entries = update(await read());
    isStored = await storage.setItem(KEY, JSON.stringify(entries)).then(
      () => true,
      (error) => {
        console.warn('[TransactionService] Failed to note a payment:', error);
        return false;
      },
    );
  });

async function read(): Promise<JournalEntry[]> {
  if (entries) return entries;
  const text = await storage.getItem(KEY);
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    if (!Array.isArray(stored)) throw new Error('Not a list');
    return (entries = stored as JournalEntry[]);
  } catch (error) {
    // Start with an empty journal: throwing here would prevent all payments for ever
    console.error('[TransactionService] The journal of payments is damaged:', error);
    return (entries = []);
  }
}
