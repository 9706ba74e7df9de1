import { storage } from '@/platform/adapters';
import { taskQueue } from '@/utils/async/taskQueue';

const KEY = 'zun_send_journal';
const DAY_MS = 24 * 3_600_000;

/**
 * How far a transaction has come:
 *
 *     submitted ───▶ taken ───▶ confirmed   it is on the chain
 *         │            │
 *         └────────────┴──────▶ failed      it will not be confirmed any more
 *
 * - submitted: a node may have received it. The user doesn't know whether it was sent
 * - taken: a node has accepted it, and may still drop it
 *
 * `submitOnce` makes new transactions, and begins here. `finishTransaction` brings an existing one to its end, and never
 * makes another. `lookUp` asks the network and only notes the answer.
 */
const STATES = ['submitted', 'taken', 'failed', 'confirmed'] as const;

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
  /** For the user, for example "10 ZUN to bob.zun". */
  summary?: string;
  /** Tells apart what requests with the same key ask for. Unlike the summary, it doesn't depend on the number format. */
  content?: string;
  state: (typeof STATES)[number];
  /** Part of the lease. It only grows when a transaction is repeated on purpose. */
  turn: number;
  /** The last word that the user was given about it, if that was clear. */
  told?: 'sent' | 'failed';
  /** When it was known that it had failed. */
  failedAt?: number;
  /** Why the network has refused it, if it has. */
  refusal?: string;
  /** Whose balances change, besides the sender's. */
  parties?: string[];
  /** For the limits on payments. The amount is in base units. */
  counted?: { to: string; amount: string };
  /** It is from another phone, and was sent instead of this one. */
  insteadOf?: string;
  /**
   * It changes the account's state, for example its key. Only the last one counts, so each must have ended before the next
   * one with the same key is made. After that, the state itself says what is left to do.
   */
  isStateChange?: boolean;
  /** Nobody waits for it any more. It may have gone through, but holds back no other one. */
  isGivenUp?: true;
}

/** Swaps of an account share one key, and so do its claims: equal requests also have the same content. */
export interface RequestIdentity extends Pick<JournalEntry, 'key' | 'content'> {
  /** The id of an equal transaction that has gone through and is made again on purpose. */
  repeats?: string;
}

/** Always the latest state, even if it could not be stored. */
let entries: JournalEntry[] | undefined;
let isStored = true;
const runExclusive = taskQueue();

/** Records all transactions that the wallet submits. An entry is stored before anything is sent. */
export const journal = {
  /** The earlier transaction that this request must not repeat without a question. */
  async findEarlier(request: RequestIdentity): Promise<JournalEntry | undefined> {
    return findEarlier(await runExclusive(read), request);
  },

  /**
   * The `turn` for the next transaction of this request. Through the lease, the chain accepts only one for each turn. It
   * doesn't depend on the time: if this phone's clock is wrong, the chain still refuses a second payment.
   */
  async nextTurn(request: RequestIdentity): Promise<number> {
    const equal = (await runExclusive(read)).filter(isEqualTo(request));
    const turns = equal.map(
      ({ turn, transactionId, isStateChange }) =>
        turn + Number(isStateChange || transactionId === request.repeats),
    );
    return Math.max(0, ...turns);
  },

  async findById(id: string): Promise<JournalEntry | undefined> {
    return (await runExclusive(read)).find(hasId(id));
  },

  /** What isn't known to be confirmed, of one account or of all. */
  async findUnconfirmed(address?: string): Promise<JournalEntry[]> {
    const all = (await runExclusive(read)).filter(isNeeded);
    return all.filter(
      (entry) => entry.state !== 'confirmed' && (!address || entry.address === address),
    );
  },

  /**
   * Adds what is about to be submitted. If an equal one was added since the request began, returns that one and adds
   * nothing.
   */
  async add(entry: JournalEntry, request: RequestIdentity): Promise<JournalEntry | undefined> {
    let earlier: JournalEntry | undefined;
    await change((all) => {
      const isSame = hasId(entry.transactionId);
      earlier =
        findEarlier(all, request) ?? all.find((other) => isSame(other) && other.state !== 'failed');
      return earlier ? all : [...all.filter((other) => isNeeded(other) && !isSame(other)), entry];
    });
    return earlier;
  },

  /** Continues with an equal transaction that another phone has sent. */
  replace: (id: string, other: JournalEntry) =>
    change((all) => [...all.filter((entry) => !hasId(id)(entry)), { ...other, insteadOf: id }]),

  /** Returns the entry as it was, or undefined if it already had this state or a later one. */
  async advance(
    id: string,
    state: JournalEntry['state'],
    refusal?: string,
  ): Promise<JournalEntry | undefined> {
    let before: JournalEntry | undefined;
    await changeEntry(id, (entry) => {
      if (STATES.indexOf(state) <= STATES.indexOf(entry.state)) return {};
      before = entry;
      return { state, ...(state === 'failed' && { failedAt: Date.now(), refusal }) };
    });
    return before;
  },

  markTold: (id: string, told: 'sent' | 'failed') => changeEntry(id, () => ({ told })),

  giveUp: (id: string) => changeEntry(id, () => ({ isGivenUp: true })),

  /** False if the journal can't be stored: after a restart of the app it would not know the latest transaction. */
  isStored: () => isStored,

  remove: (id: string) => change((all) => all.filter((entry) => entry.transactionId !== id)),

  forgetAccount: (address: string) =>
    change((all) => all.filter((entry) => entry.address !== address)),

  clear: () =>
    runExclusive(async () => {
      entries = [];
      await storage.removeItem(KEY);
    }),
};

/** Whether it may still be confirmed. */
export const isOpen = ({ state }: JournalEntry) => state === 'submitted' || state === 'taken';

function findEarlier(all: JournalEntry[], request: RequestIdentity): JournalEntry | undefined {
  const isEqual = isEqualTo(request);
  // As long as the user doesn't know whether one was sent, no other one with this key is, even if it isn't equal
  const isUnclear = ({ key, told, isStateChange }: JournalEntry) =>
    key === request.key && (!told || isStateChange);
  const open = all.findLast(
    (entry) => isOpen(entry) && !entry.isGivenUp && (isUnclear(entry) || isEqual(entry)),
  );
  if (open) return open;
  const latest = all.findLast(
    (entry) => isEqual(entry) && entry.state === 'confirmed' && !entry.isStateChange,
  );
  const isKnown = latest?.transactionId === request.repeats;
  return latest && !isKnown && isNeeded(latest) ? latest : undefined;
}

const isEqualTo =
  ({ key, content }: RequestIdentity) =>
  (entry: JournalEntry) =>
    entry.key === key && entry.content === content;

const hasId = (id: string) => (entry: JournalEntry) =>
  entry.transactionId === id || entry.insteadOf === id;

/** For a day, and until the user knows how it ended. The clock may have been wrong, and the time in the future. */
function isNeeded(entry: JournalEntry): boolean {
  const { state, told, sentAt, failedAt = sentAt, isStateChange } = entry;
  const isRecent = Math.abs(Date.now() - failedAt) < DAY_MS;
  return (
    isRecent ||
    isOpen(entry) ||
    (state === 'confirmed' ? told !== 'sent' && !isStateChange : told === 'sent')
  );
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

/** Earlier versions didn't note what the user was told, nor which requests change the account's state. */
function upgrade(entry: JournalEntry & { isUnclear?: true }): JournalEntry {
  const { key, state, isUnclear, isStateChange } = entry;
  if (isStateChange !== undefined) return entry;
  return {
    ...entry,
    isStateChange: /^(held|removed):/.test(key),
    ...(!isUnclear && (state === 'taken' || state === 'confirmed') && { told: 'sent' }),
  };
}

async function read(): Promise<JournalEntry[]> {
  if (entries) return entries;
  const text = await storage.getItem(KEY);
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    if (!Array.isArray(stored)) throw new Error('Not a list');
    return (entries = (stored as JournalEntry[]).map(upgrade));
  } catch (error) {
    // Start with an empty journal: throwing here would prevent all payments for ever
    console.error('[TransactionService] The journal of payments is damaged:', error);
    return (entries = []);
  }
}
