import { appStorage } from '@/platform/storage/appStorage';
import type {
  QueuedTransactionRequest,
  SignedEntries,
  WalletConnectRequestEvent,
} from '@/services/walletconnect/types';
import { parseJson } from '@/utils/json/parseJson';

type Request = WalletConnectRequestEvent;

/** What a dApp hears: its signatures, or why it gets none. */
export type Answer = SignedEntries | string;

export interface QueueEntry {
  readonly request: Request;
  /** When it came, and from its answer on when that was given, in ms. */
  timestamp: number;
  /** On its way to the dApp. */
  answer?: Answer;
}

const QUEUE_KEY = '@walletconnect_transaction_queue';
/** Earlier versions of the app kept the request on screen and the signatures under names of their own. */
const OLDER_KEYS = ['@walletconnect_current_request', '@walletconnect_given_answers'] as const;

type StoredEntry = QueuedTransactionRequest & { request?: Request; result?: SignedEntries };

/** What names a request. A dApp chooses its ids, and one of version 1 may give several requests the same. */
export const requestKey = ({ topic, id, seal = '' }: Request): string => `${topic}/${id}/${seal}`;

/**
 * Every request with what became of it, in the order in which they came. It lives in memory, where each change is
 * made at once; the stored copy is for the next start.
 */
export class TransactionRequestQueue {
  /** It has its turn until that is ended, also while its answer is on its way. */
  turn?: QueueEntry;
  /** Of a request that is over only the key is left, by which a repeated message is known. */
  private entries = new Map<string, QueueEntry | undefined>();

  has = (request: Request): boolean => this.entries.has(requestKey(request));

  enqueue(request: Request): void {
    this.entries.set(requestKey(request), { request, timestamp: Date.now() });
  }

  getAll(): QueueEntry[] {
    return [...this.entries.values()].filter((entry) => entry !== undefined);
  }

  getUnanswered(): QueueEntry[] {
    return this.getAll().filter(({ answer }) => answer === undefined);
  }

  getWaiting(): QueueEntry[] {
    return this.getUnanswered().filter((entry) => entry !== this.turn);
  }

  endTurn(entry: QueueEntry): void {
    if (this.turn === entry) this.turn = undefined;
  }

  remove(entry: QueueEntry): void {
    const key = requestKey(entry.request);
    if (entry.answer === undefined) this.entries.delete(key);
    else this.entries.set(key, undefined);
    this.endTurn(entry);
  }

  /** What has been queued before stands behind what was stored. */
  async load(): Promise<void> {
    const texts = await appStorage.multiGet([...OLDER_KEYS, QUEUE_KEY]);
    const stored = texts
      .flatMap(([, text]) => parseJson(text, (list: StoredEntry[]) => list.map(readEntry)) ?? [])
      .filter(({ request, timestamp }) => request.topic && request.id && timestamp > 0)
      .map((entry) => [requestKey(entry.request), entry] as const);
    this.entries = new Map([...stored, ...this.entries, ...stored]);
  }

  async save(): Promise<void> {
    const entries = this.getAll().map(({ request, timestamp, answer }) => {
      const { params, ...name } = request;
      return answer === undefined ? { ...request, timestamp } : { ...name, timestamp, answer };
    });
    if (entries.length > 0) await appStorage.setItem(QUEUE_KEY, JSON.stringify(entries));
    await appStorage.multiRemove(entries.length > 0 ? OLDER_KEYS : [...OLDER_KEYS, QUEUE_KEY]);
  }
}

function readEntry(stored: StoredEntry | null): QueueEntry {
  const { timestamp = 0, result, answer = result, request, ...flat } = Object(stored);
  return { request: request ?? flat, timestamp, answer };
}
