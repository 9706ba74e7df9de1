import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';
import { type SendOutcome, wasSent } from './outcome';

const KEY = 'zun_send_journal';
const DAY_MS = 24 * 3_600_000;

/**
 * The states of a payment, in their order, and what happens if the user asks for the same again:
 *
 * | State     | Meaning                                              | The same request again   |
 * | --------- | ---------------------------------------------------- | ------------------------ |
 * | submitted | A node may have received it                          | submits this one again   |
 * | taken     | A node has accepted it                               | waits for this one       |
 * | confirmed | It is on the chain, but the user hasn't read that    | reports this one         |
 * | seen      | The user has read that, or a later one has undone it | makes another payment    |
 *
 * Once the user was told that it was sent (`shownAt`), the first three only hold back an equal payment for a day:
 * whoever asks for the same on another day wants to pay again. After "Send Again" (`isRepeated`), they don't hold it
 * back at all.
 */
const STATES = ['submitted', 'taken', 'confirmed', 'seen'] as const;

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
  state: (typeof STATES)[number];
  /** When the user was first told that it was sent, even if only for a moment. */
  shownAt?: number;
  /** Once the user was told that it was sent, an equal request is a new payment. */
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
 * Records all transactions that the wallet submits. An entry is stored before anything is sent. As long as it holds
 * back an equal request, its transaction is finished instead of creating a new one.
 */
export const journal = {
  /** The entry that a repeated request has to finish. */
  async findUnsettled(request: RequestIdentity): Promise<JournalEntry | undefined> {
    // The latest one, as expired entries that the user was told about may be listed before it
    return (await runExclusive(read)).findLast(
      (entry) =>
        holdsBack(entry) && (entry.shownAt ? isEqual(entry, request) : entry.key === request.key),
    );
  },

  /**
   * The `turn` for the next transaction of this request. Through the lease, the chain accepts only one for each turn. It
   * doesn't depend on the time: if this phone's clock is wrong, the chain still refuses a second payment.
   */
  async nextTurn(request: RequestIdentity): Promise<number> {
    const equal = (await runExclusive(read)).filter((entry) => isEqual(entry, request));
    const isFinished = (entry: JournalEntry) => entry.isRepeated || entry.state === 'seen';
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
    return ofAccount.filter((entry) => isUnconfirmed(entry) && isRelevant(entry));
  },

  /** Adds the entry in the place of another one, if `replacedId` is given. */
  add: (entry: JournalEntry, replacedId?: string) =>
    change((all) => [
      ...all.filter(
        (other) =>
          isRelevant(other) && ![entry.transactionId, replacedId].includes(other.transactionId),
      ),
      entry,
    ]),

  /** Ignores an earlier state than the current one. */
  advance: (id: string, state: JournalEntry['state']) =>
    changeEntry(id, (entry) =>
      STATES.indexOf(state) > STATES.indexOf(entry.state) ? { state } : {},
    ),

  /** The user was told that it was sent. */
  show: (id: string) => changeEntry(id, ({ shownAt = Date.now() }) => ({ shownAt })),

  /** The user was told that it was sent, and wants to make another equal payment. */
  repeat: (id: string) =>
    changeEntry(id, ({ shownAt = Date.now() }) => ({ shownAt, isRepeated: true })),

  /** For entries whose effect a later transaction has undone: an equal request is a new one. */
  settle: (isUndone: (entry: JournalEntry) => boolean) =>
    change((all) => all.map((entry) => (isUndone(entry) ? { ...entry, state: 'seen' } : entry))),

  /** Keeps an entry that the user has seen as sent but not as confirmed, so that it can be shown as expired. */
  remove: (id: string) =>
    change((all) =>
      all.filter((entry) => entry.transactionId !== id || (entry.shownAt && isUnconfirmed(entry))),
    ),

  forgetAccount: (address: string) =>
    change((all) => all.filter((entry) => entry.address !== address)),

  clear: () =>
    runExclusive(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

/**
 * Records that the user has read this outcome. If it was confirmed, an equal request is a new payment from now on;
 * otherwise an equal request shows the outcome again. Screens use `useOutcomeSeen` and `showOutcome` instead, which
 * take into account that the app may be locked.
 */
export async function acknowledgeOutcome(outcome: SendOutcome): Promise<void> {
  if (!wasSent(outcome)) return;
  if (outcome.isConfirmed) await journal.advance(outcome.transactionId, 'seen');
  else await journal.show(outcome.transactionId);
}

/** Records that this outcome is on the screen: the user may close the app before `acknowledgeOutcome` is called. */
export async function noteShownOutcome(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.show(outcome.transactionId);
}

/** For "Send Again", which the user can choose when told that an equal payment was already sent. */
export async function sendAnother(outcome: SendOutcome): Promise<void> {
  if (wasSent(outcome)) await journal.repeat(outcome.transactionId);
}

const isUnconfirmed = ({ state }: JournalEntry) => state === 'submitted' || state === 'taken';

/** The clock may have been wrong, and `time` in the future. */
const isWithinADay = (time: number) => Math.abs(Date.now() - time) < DAY_MS;

/** Whether an equal request must not be a new payment. */
const holdsBack = ({ state, shownAt, isRepeated }: JournalEntry) =>
  state !== 'seen' && (!shownAt || (!isRepeated && isWithinADay(shownAt)));

/** What the user knows about is only kept for a day. Every transaction expires much earlier. */
function isRelevant({ state, sentAt, shownAt }: JournalEntry): boolean {
  const knownSince = shownAt ?? (state === 'seen' ? sentAt : undefined);
  return knownSince === undefined || isWithinADay(knownSince);
}

const changeEntry = (id: string, update: (entry: JournalEntry) => Partial<JournalEntry>) =>
  change((all) =>
    all.map((entry) => (entry.transactionId === id ? { ...entry, ...update(entry) } : entry)),
  );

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
