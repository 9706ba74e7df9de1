import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';
import { findCorrection } from './corrections';
import { areRivals, isRekeying, type JournalEntry } from './journalEntry';
import { isOpen } from './transactionStatus';

const KEY = 'zun_send_journal';
const DAY_MS = 24 * 3_600_000;

/** Always the latest state, even if it could not be stored. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const runExclusive = taskQueue();

/** Records all transactions that the wallet submits. An entry is stored before anything is sent. */
export const journal = {
  findAll: (): Promise<readonly JournalEntry[]> => runExclusive(read),

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await runExclusive(read)).find(hasId(id));
  },

  /** The other ones that can still be confirmed, of which the chain confirms at most one besides this one. */
  async findOpenRivals(entry: JournalEntry): Promise<JournalEntry[]> {
    return (await runExclusive(read)).filter(
      (other) => isOpen(other) && !hasId(entry.transactionId)(other) && areRivals(other, entry),
    );
  },

  /** How many equal ones, including this one, have gone through within the last day. */
  async countEqual({ key, content }: JournalEntry): Promise<number> {
    const all = await runExclusive(read);
    return all.filter(
      (entry) =>
        entry.status === 'confirmed' &&
        entry.key === key &&
        entry.content === content &&
        isNeeded(entry, all),
    ).length;
  },

  /**
   * Adds a transaction. If `findObstacle` returns an earlier one that holds it back, adds nothing and returns that. Nothing
   * else can be added in between.
   */
  async add(
    entry: JournalEntry,
    findObstacle: (all: readonly JournalEntry[]) => JournalEntry | undefined = () => undefined,
  ): Promise<JournalEntry | undefined> {
    let obstacle: JournalEntry | undefined;
    await change((all) => {
      obstacle = findObstacle(all);
      if (obstacle) return all;
      // A payment that is made again within seconds can be identical to the refused one, whose lease and end it has taken
      const isSame = hasId(entry.transactionId);
      return [...all.filter((other) => !isSame(other) && isNeeded(other, all)), entry];
    });
    return obstacle;
  },

  /** Returns the entry before and after the update. Undefined if there is none any more. */
  async update(
    id: string,
    update: (entry: JournalEntry) => Partial<JournalEntry>,
  ): Promise<{ before: JournalEntry; after: JournalEntry } | undefined> {
    let updated: { before: JournalEntry; after: JournalEntry } | undefined;
    await change((all) => {
      const before = all.find(hasId(id));
      if (!before) return all;
      const after = { ...before, ...update(before) };
      updated = { before, after };
      return endRivals(
        all.map((entry) => (entry === before ? after : entry)),
        after,
      );
    });
    return updated;
  },

  /** False if the journal can't be stored: after a restart of the app it would not know the latest transaction. */
  isStored: () => isStored,

  /** Open rekeyings stay: if the account is imported again, whoever deletes the next key must learn that it is needed. */
  forgetAccount: (address: string) =>
    change((all) =>
      all.filter((entry) => entry.address !== address || (isRekeying(entry) && isOpen(entry))),
    ),

  clear: () =>
    runExclusive(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

const hasId = (id: string) => (entry: JournalEntry) => entry.transactionId === id;

/** Once the chain has confirmed a transaction, its rivals have expired. */
const endRivals = (all: JournalEntry[], ended: JournalEntry): JournalEntry[] =>
  ended.status !== 'confirmed'
    ? all
    : all.map((other) =>
        isOpen(other) && areRivals(ended, other)
          ? { ...other, status: 'expired', endedAt: Date.now() }
          : other,
      );

/** For a day, and until the user knows how it ended. The clock may have been wrong, and the time in the future. */
export function isNeeded(entry: JournalEntry, all: readonly JournalEntry[]): boolean {
  const { status, told, sentAt, endedAt = sentAt, isStateChange, isGivenUp } = entry;
  const isRecent = Math.abs(Date.now() - (status === 'expired' ? endedAt : sentAt)) < DAY_MS;
  const isUnread = status === 'confirmed' && !told && !isStateChange;
  const isWatched = isOpen(entry) && (!!told || !(isGivenUp || isStateChange));
  return isWatched || isRecent || isUnread || !!findCorrection(entry, all);
}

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
    return (entries = stored.filter(isCurrentFormat));
  } catch (error) {
    // Start with an empty journal: throwing here would prevent all payments for ever
    console.error('[TransactionService] The journal of payments is damaged:', error);
    return (entries = []);
  }
}

const isCurrentFormat = (entry: Partial<JournalEntry> | null): boolean =>
  !!entry?.status && entry.lastValid !== undefined;
