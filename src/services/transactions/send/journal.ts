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
}

/** In memory the latest state, also when a write fails. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const queued = taskQueue();

/**
 * The wallet's one memory of what it has submitted. An entry is written before the first byte leaves, and
 * guards its request until a person has seen that it was sent, or it can never be confirmed.
 */
export const journal = {
  async findUnsettled(key: string): Promise<JournalEntry | undefined> {
    return (await queued(read)).find((entry) => entry.key === key && entry.state !== 'seen');
  },

  /** False, also after another try: once the app has ended, it will have forgotten what is open. */
  async isStored(): Promise<boolean> {
    if (!isStored) await change((all) => all);
    return isStored;
  },

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await queued(read)).find((entry) => entry.transactionId === id);
  },

  /** What an account submitted and nobody knows to have gone through. */
  async findOpen(address: string): Promise<JournalEntry[]> {
    const ofAccount = (await queued(read)).filter((entry) => entry.address === address);
    return ofAccount.filter((entry) => isWaiting(entry) || (entry.isOpen && isOfUse(entry)));
  },

  add: (entry: JournalEntry) => change((all) => [...all.filter(isOfUse), entry]),

  advance: (id: string, state: JournalEntry['state']) =>
    change((all) =>
      all.map((entry) => {
        if (entry.transactionId !== id) return entry;
        if (entry.state !== 'seen')
          return { ...entry, state, ...(state === 'seen' && isWaiting(entry) && { isOpen: true }) };
        return state === 'confirmed' ? { ...entry, isOpen: undefined } : entry;
      }),
    ),

  /** One that somebody was told was sent stays in view, to be told as expired. */
  remove: (id: string) =>
    change((all) => all.filter((entry) => entry.transactionId !== id || entry.isOpen)),

  forgetAccount: (address: string) =>
    change((all) => all.filter((entry) => entry.address !== address)),

  clear: () =>
    queued(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

/**
 * A person knows by now that it was sent, so an equal request is another payment. An outcome that is not
 * known stays guarded. Screens leave this to `useOutcomeSeen` and `showOutcome`, which wait for the lock.
 */
export async function acknowledgeOutcome(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.advance(outcome.transactionId, 'seen');
}

const isWaiting = ({ state }: JournalEntry) => state === 'submitted' || state === 'taken';

const isOfUse = ({ state, sentAt }: JournalEntry) =>
  state !== 'seen' || Date.now() - sentAt < SEEN_LIFETIME;

/** A full disk must not stop a payment: the memory still guards it until the app ends. */
const change = (update: (all: JournalEntry[]) => JournalEntry[]): Promise<void> =>
  queued(async () => {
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
