import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';

const KEY = 'zun_send_journal';
const DAY_MS = 24 * 3_600_000;

/**
 * In their order:
 * - submitted: a node may have received it
 * - taken: a node has accepted it
 * - expired: it can no longer be confirmed
 * - confirmed: it is on the chain
 */
const STATES = ['submitted', 'taken', 'expired', 'confirmed'] as const;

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
  /** For the user, for example "10 ZUN for UNIT". */
  summary?: string;
  /** Tells apart what requests with the same key ask for. Unlike the summary, it doesn't depend on the number format. */
  content?: string;
  state: (typeof STATES)[number];
  /** Part of the lease. It only grows when a transaction is repeated on purpose. */
  turn: number;
  /** Its own request couldn't say whether it was sent. An equal request then finds that out, even after a long time. */
  isUnclear?: true;
}

/** Swaps of an account share one key, and so do its claims: equal requests also have the same content. */
export interface RequestIdentity extends Pick<JournalEntry, 'key' | 'content'> {
  /** The id of an equal transaction that the user was told about and wants to make again. */
  repeats?: string;
  /**
   * For what the state of the chain shows, such as an opt-in: once the earlier transaction is in this state, an equal
   * request is a new one, without a question.
   */
  repeatableOnce?: 'taken' | 'confirmed';
}

/** Always the latest state, even if it could not be stored. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const runExclusive = taskQueue();

/** Records all transactions that the wallet submits. An entry is stored before anything is sent. */
export const journal = {
  /**
   * The earlier transaction that an equal request must not repeat: nobody has said so, and it is less than a day old or
   * its outcome is unknown.
   */
  async findEarlier(request: RequestIdentity): Promise<JournalEntry | undefined> {
    const ofKey = (await runExclusive(read)).filter(({ key }) => key === request.key);
    const latest = ofKey.findLast(isUnresolved) ?? ofKey.findLast(isEqualTo(request));
    return latest && holdsBack(latest) && !isRepeatable(latest, request) ? latest : undefined;
  },

  /**
   * The `turn` for the next transaction of this request. Through the lease, the chain accepts only one for each turn. It
   * doesn't depend on the time: if this phone's clock is wrong, the chain still refuses a second payment.
   */
  async nextTurn(request: RequestIdentity): Promise<number> {
    const equal = (await runExclusive(read)).filter(isEqualTo(request));
    return Math.max(0, ...equal.map((entry) => entry.turn + Number(isRepeatable(entry, request))));
  },

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await runExclusive(read)).find((entry) => entry.transactionId === id);
  },

  /** What the account has submitted and isn't known to be confirmed. */
  async findOpen(address: string): Promise<JournalEntry[]> {
    const ofAccount = (await runExclusive(read)).filter((entry) => entry.address === address);
    return ofAccount.filter((entry) => entry.state !== 'confirmed' && isRelevant(entry));
  },

  /** Adds the entry in the place of equal ones that have expired or are old and, if `replacedId` is given, of that one. */
  add: (entry: JournalEntry, replacedId?: string) =>
    change((all) => {
      const isReplaced = (other: JournalEntry) =>
        [entry.transactionId, replacedId].includes(other.transactionId) ||
        ((other.state === 'expired' || !isRecent(other)) && isEqualTo(entry)(other));
      return [...all.filter((other) => isRelevant(other) && !isReplaced(other)), entry];
    }),

  /** Ignores an earlier state than the current one. Returns whether this ends the state "submitted". */
  async advance(id: string, state: JournalEntry['state']): Promise<boolean> {
    let isFirst = false;
    await changeEntry(id, (entry) => {
      if (STATES.indexOf(state) <= STATES.indexOf(entry.state)) return {};
      isFirst = isUnresolved(entry);
      return { state };
    });
    return isFirst;
  },

  /** Returns false if the journal can't be stored: after a restart of the app it would not know this transaction. */
  async markUnclear(id: string): Promise<boolean> {
    await changeEntry(id, () => ({ isUnclear: true }));
    return isStored;
  },

  remove: (id: string) => change((all) => all.filter((entry) => entry.transactionId !== id)),

  forgetAccount: (address: string) =>
    change((all) => all.filter((entry) => entry.address !== address)),

  clear: () =>
    runExclusive(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

const isEqualTo =
  ({ key, content }: RequestIdentity) =>
  (entry: JournalEntry) =>
    entry.key === key && entry.content === content;

/** No other transaction with this key is sent meanwhile, even if it isn't equal. */
const isUnresolved = ({ state }: JournalEntry) => state === 'submitted';

const isRepeatable = (
  { transactionId, state }: JournalEntry,
  { repeats, repeatableOnce }: RequestIdentity,
) =>
  transactionId === repeats ||
  (!!repeatableOnce && STATES.indexOf(state) >= STATES.indexOf(repeatableOnce));

/** The clock may have been wrong, and `sentAt` in the future. */
const isRecent = ({ sentAt }: JournalEntry) => Math.abs(Date.now() - sentAt) < DAY_MS;

const holdsBack = (entry: JournalEntry) =>
  entry.state !== 'expired' && (isUnresolved(entry) || !!entry.isUnclear || isRecent(entry));

const isRelevant = (entry: JournalEntry) => isRecent(entry) || holdsBack(entry);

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
