import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';
import type { SendRequest } from '@/services/transactions/sendRequest';
import { type JournalEntry, readStoredEntry, type SentTransaction } from './journalEntry';
import { isOpen } from './transactionStatus';

const KEY = 'zun_send_journal';
const DAY_MS = 24 * 3_600_000;
/** The chain still keeps older ones from being confirmed in addition, but the wallet no longer looks for them. */
const MAX_ALTERNATIVES = 5;

/** What decides which earlier transactions matter for a request. */
export type RequestIdentity = Pick<SendRequest, 'key' | 'content' | 'repeats' | 'isInEffect'>;

/** Always the latest state, even if it could not be stored. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const runExclusive = taskQueue();

/** Records all transactions that the wallet submits. An entry is stored before anything is sent. */
export const journal = {
  /**
   * The earlier transactions that matter for a request: those that can still be confirmed, and then the latest equal one that
   * has gone through within the last day. For changes of an account's state only the first.
   */
  async findEarlier(request: RequestIdentity): Promise<JournalEntry[]> {
    return findEarlier(await runExclusive(read), request);
  },

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await runExclusive(read)).find(hasId(id));
  },

  /** What isn't known to be confirmed, of one account or of all. */
  async findUnconfirmed(address?: string): Promise<JournalEntry[]> {
    const unconfirmed = (await runExclusive(read)).filter(({ status }) => status !== 'confirmed');
    return unconfirmed.filter(
      (entry) => isNeeded(entry) && (!address || entry.address === address),
    );
  },

  /** What the user was told something of, and can still end otherwise. */
  async findPromised(): Promise<JournalEntry[]> {
    return (await runExclusive(read)).filter(
      (entry) => isOpen(entry) && (entry.told || calledSent(entry).length > 0),
    );
  },

  /** What has ended in another way than the user was told. */
  async findMisreported(): Promise<JournalEntry[]> {
    return (await runExclusive(read)).flatMap((entry) => {
      const { status, told } = entry;
      if (status === 'expired') return calledSent(entry).map((sent) => ({ ...entry, ...sent }));
      return status === 'confirmed' && told === 'failed' ? [entry] : [];
    });
  },

  /** How many equal ones, including this one, have gone through within the last day. */
  async countEqual({ key, content }: JournalEntry): Promise<number> {
    const confirmed = (await runExclusive(read)).filter(({ status }) => status === 'confirmed');
    return confirmed.filter((entry) => isEqual(entry, { key, content }) && isNeeded(entry)).length;
  },

  /**
   * Adds what is about to be submitted, in place of the earlier ones that the chain can't confirm in addition. If another one
   * matters for the request, or if one of those was confirmed meanwhile, adds nothing and returns that one.
   */
  async add(
    entry: JournalEntry,
    request: RequestIdentity,
    isExcluded: (earlier: JournalEntry) => boolean = () => false,
  ): Promise<JournalEntry | undefined> {
    let obstacle: JournalEntry | undefined;
    await change((all) => {
      const earlier = findEarlier(all, request);
      const isReplaced = isReplaceable(request);
      obstacle =
        earlier.find((other) => !isReplaced(other) || !isExcluded(other)) ??
        all.find(
          (other) => other.key === request.key && other.status === 'confirmed' && isExcluded(other),
        );
      if (obstacle) return all;
      const alternatives = earlier.flatMap((other) => [
        ...(other.alternatives ?? []),
        toSent(other),
      ]);
      const kept = all.filter((other) => isNeeded(other) && !earlier.includes(other));
      return [
        ...kept,
        alternatives.length > 0
          ? { ...entry, alternatives: alternatives.slice(-MAX_ALTERNATIVES) }
          : entry,
      ];
    });
    return obstacle;
  },

  /** Returns the entry as it was. */
  async update(
    id: string,
    update: (entry: JournalEntry) => Partial<JournalEntry>,
  ): Promise<JournalEntry | undefined> {
    let before: JournalEntry | undefined;
    await change((all) =>
      all.map((entry) => {
        if (!hasId(id)(entry)) return entry;
        before = entry;
        return { ...entry, ...update(entry) };
      }),
    );
    return before;
  },

  /** Notes what the user knows of a transaction, which may be an earlier one of its entry. */
  noteTold: (id: string, told: JournalEntry['told']) =>
    journal.update(id, ({ transactionId, alternatives }) =>
      transactionId === id
        ? { told }
        : {
            alternatives: alternatives?.map((one) =>
              one.transactionId === id ? { ...one, told } : one,
            ),
          },
    ),

  /** False if the journal can't be stored: after a restart of the app it would not know the latest transaction. */
  isStored: () => isStored,

  remove: (id: string) => change((all) => all.filter((entry) => !hasId(id)(entry))),

  forgetAccount: (address: string) =>
    change((all) => all.filter((entry) => entry.address !== address)),

  clear: () =>
    runExclusive(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

/**
 * Whether the next transaction of a request may take the place of an earlier one that can still be confirmed, with the same
 * lease: it was refused, and the user doesn't count on it, or of several changes of the same thing the newest counts.
 */
export const isReplaceable =
  ({ isInEffect }: RequestIdentity) =>
  ({ status, told }: JournalEntry) =>
    (status === 'refused' && told !== 'sent') || (isOpen({ status }) && !!isInEffect);

/** The same entry with one of its `alternatives` in front, because the chain has confirmed that one. */
export function switchTransaction(id: string, entry: JournalEntry): JournalEntry {
  const { alternatives = [], told } = entry;
  const chosen = alternatives.find(({ transactionId }) => transactionId === id);
  if (!chosen) return entry;
  const { content, summary } = chosen;
  return {
    ...entry,
    ...chosen,
    ...{ content, summary },
    alternatives: [...alternatives.filter((other) => other !== chosen), toSent(entry)],
    // Who was told that an account now has Carol's key doesn't know yet that it has Bob's
    told: told === 'sent' && content !== entry.content ? 'failed' : told,
  };
}

const toSent = ({ transactionId, signed, sentAt, content, summary, told }: JournalEntry) =>
  ({ transactionId, signed, sentAt, content, summary, told }) satisfies SentTransaction;

/** Of several changes of the same thing, each may have been called sent. */
const calledSent = (entry: JournalEntry): SentTransaction[] =>
  [...(entry.alternatives ?? []), toSent(entry)].filter(({ told }) => told === 'sent');

function findEarlier(all: JournalEntry[], request: RequestIdentity): JournalEntry[] {
  const isUnclear = ({ status, told }: JournalEntry) => status !== 'refused' && !told;
  const open = all.filter(
    (entry) =>
      isOpen(entry) &&
      entry.key === request.key &&
      (isEqual(entry, request) || isUnclear(entry) || !!request.isInEffect),
  );
  if (request.isInEffect) return open;
  const latest = all.findLast((entry) => isEqual(entry, request) && entry.status === 'confirmed');
  const isAsked = latest && isNeeded(latest) && !hasId(request.repeats)(latest);
  return isAsked ? [...open, latest] : open;
}

const isEqual = (entry: JournalEntry, { key, content }: RequestIdentity) =>
  entry.key === key && entry.content === content;

const hasId = (id?: string) => (entry: JournalEntry) =>
  entry.transactionId === id || !!entry.alternatives?.some((other) => other.transactionId === id);

/** For a day, and until the user knows how it ended. The clock may have been wrong, and the time in the future. */
function isNeeded(entry: JournalEntry): boolean {
  const { status, told, sentAt, expiredAt = sentAt, isStateChange } = entry;
  const isRecent = Math.abs(Date.now() - expiredAt) < DAY_MS;
  if (isRecent || isOpen(entry)) return true;
  if (status === 'expired') return calledSent(entry).length > 0;
  return told === 'failed' || (!told && !isStateChange);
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
    return (entries = stored.flatMap(readStoredEntry));
  } catch (error) {
    // Start with an empty journal: throwing here would prevent all payments for ever
    console.error('[TransactionService] The journal of payments is damaged:', error);
    return (entries = []);
  }
}
