import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';
import { type SendOutcome, wasSent } from './outcome';

const KEY = 'zun_send_journal';
/** No transaction can be submitted that long after it was built. */
const SEEN_LIFETIME = 24 * 3_600_000;

export interface JournalEntry {
  /** Equal for two requests only when they ask for the same. */
  key: string;
  address: string;
  transactionId: string;
  /** Base64, in the order of the group: finishing it needs nobody's key again. */
  signed: string[];
  /** Of the first submission, in ms since the epoch. */
  sentAt: number;
  summary?: string;
  /** "taken" by a node; "seen" by a person, after which an equal request is another payment. */
  state: 'submitted' | 'taken' | 'confirmed' | 'seen';
  /** It was seen as sent, and nobody knows yet that it was confirmed. */
  isOpen?: true;
  /** Once a person was told of it, an equal request is another one, whatever comes of this. */
  isRepeated?: true;
  /** How many equal ones a person knew to have gone through when it was made. */
  turn?: number;
}

/** Equal for two entries only when they are the same wish: an account's swaps and claims share their keys. */
export type Wish = Pick<JournalEntry, 'key' | 'summary'>;

const isEqual = (entry: JournalEntry, { key, summary }: Wish) =>
  entry.key === key && entry.summary === summary;

/** In memory the latest state, also when a write fails. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const runExclusive = taskQueue();

/**
 * The wallet's one memory of what it has submitted. An entry is written before the first byte leaves, and tells
 * whoever asks for the same again what became of it, until they know that it went through or want another one.
 */
export const journal = {
  async findUnsettled(wish: Wish): Promise<JournalEntry | undefined> {
    // The latest: one that is known to have expired stays in view before it
    return (await runExclusive(read)).findLast((entry) =>
      entry.state === 'seen'
        ? entry.isOpen && !entry.isRepeated && isEqual(entry, wish)
        : entry.key === wish.key,
    );
  },

  /** Of the next one that is asked for: the chain takes only one for each turn. */
  async turnOf(wish: Wish): Promise<number> {
    const equal = (await runExclusive(read)).filter((entry) => isEqual(entry, wish));
    const isOver = (entry: JournalEntry) =>
      entry.isRepeated || (entry.state === 'seen' && !entry.isOpen);
    return Math.max(0, ...equal.map((entry) => (entry.turn ?? 0) + (isOver(entry) ? 1 : 0)));
  },

  /** False, also after another try: once the app has ended, it will have forgotten what is open. */
  async isStored(): Promise<boolean> {
    if (!isStored) await change((all) => all);
    return isStored;
  },

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await runExclusive(read)).find((entry) => entry.transactionId === id);
  },

  /** What an account submitted and nobody knows to have gone through. */
  async findOpen(address: string): Promise<JournalEntry[]> {
    const ofAccount = (await runExclusive(read)).filter((entry) => entry.address === address);
    return ofAccount.filter((entry) => isWaiting(entry) || (entry.isOpen && isOfUse(entry)));
  },

  add: (entry: JournalEntry) =>
    change((all) => [
      ...all.filter((other) => isOfUse(other) && other.transactionId !== entry.transactionId),
      entry,
    ]),

  advance: (id: string, state: JournalEntry['state']) =>
    change((all) =>
      all.map((entry) => {
        if (entry.transactionId !== id) return entry;
        if (entry.state !== 'seen')
          return { ...entry, state, ...(state === 'seen' && isWaiting(entry) && { isOpen: true }) };
        // Whoever saw it as sent doesn't know this yet
        return state === 'confirmed' && entry.isOpen
          ? { ...entry, state: entry.isRepeated ? 'seen' : state, isOpen: undefined }
          : entry;
      }),
    ),

  /** Its person knows of it, and the next equal request is another one. */
  repeat: (id: string) =>
    change((all) =>
      all.map((entry) =>
        entry.transactionId === id
          ? {
              ...entry,
              state: 'seen',
              isRepeated: true,
              isOpen: isWaiting(entry) || entry.isOpen || undefined,
            }
          : entry,
      ),
    ),

  /** What a later transaction has undone says nothing about the next request any more. */
  settle: (isUndone: (entry: JournalEntry) => boolean) =>
    change((all) =>
      all.map((entry) =>
        isUndone(entry) ? { ...entry, state: 'seen', isOpen: undefined } : entry,
      ),
    ),

  /** One that somebody was told was sent stays in view, to be told as expired. */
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
 * A person knows by now that it was sent and, if that is so, confirmed: then an equal request is another payment.
 * Anything else they are told when they ask for the same again. Screens leave this to `useOutcomeSeen` and
 * `showOutcome`, which wait for the lock.
 */
export async function acknowledgeOutcome(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.advance(outcome.transactionId, 'seen');
}

/** "Send Again", after somebody was told that an equal one went out. */
export async function sendAnother(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.repeat(outcome.transactionId);
}

const isWaiting = ({ state }: JournalEntry) => state === 'submitted' || state === 'taken';

const isOfUse = ({ state, sentAt }: JournalEntry) =>
  state !== 'seen' || Date.now() - sentAt < SEEN_LIFETIME;

/** A full disk must not stop a payment: the memory still guards it until the app ends. */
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
    // It will never be readable again, and must not stop all payments for good
    console.error('[TransactionService] The journal of payments is damaged:', error);
    return (entries = []);
  }
}
