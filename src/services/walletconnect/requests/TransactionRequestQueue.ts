import { generalStorage } from '@/platform/storage/generalStorage';
import type {
  QueuedTransactionRequest,
  SignedEntries,
  WalletConnectRequestEvent,
} from '@/services/walletconnect/types';
import { parseJson } from '@/utils/json/parseJson';

type Request = WalletConnectRequestEvent;

/** The response to a dApp: the signatures or an error message. */
export type SignaturesOrError = SignedEntries | string;

export interface QueueEntry {
  readonly request: Request;
  /** When it was received or, once it has an answer, when it was answered. In ms since the epoch. */
  timestamp: number;
  /** Still being sent to the dApp. */
  answer?: SignaturesOrError;
}

const QUEUE_KEY = '@walletconnect_transaction_queue';
/** Earlier versions of the app stored the current request and the signatures under these keys. */
const OLDER_KEYS = ['@walletconnect_current_request', '@walletconnect_given_answers'] as const;

type StoredEntry = QueuedTransactionRequest & { request?: Request; result?: SignedEntries };

/** Identifies a request. Includes the seal, as a version 1 dApp may use the same id for several requests. */
export const requestKey = ({ topic, id, seal = '' }: Request): string => `${topic}/${id}/${seal}`;

/**
 * All requests with their answers, in the order in which they arrived. All changes are made in memory; the stored copy
 * is only read when the app starts.
 */
export class TransactionRequestQueue {
  /** The request that is shown to the user. */
  current?: QueueEntry;
  private entries = new Map<string, QueueEntry>();
  /** The keys of finished requests, to recognise a repeated message. */
  private readonly finished = new Set<string>();

  has(request: Request): boolean {
    const key = requestKey(request);
    return this.entries.has(key) || this.finished.has(key);
  }

  enqueue(request: Request): void {
    this.entries.set(requestKey(request), { request, timestamp: Date.now() });
  }

  getAll(): QueueEntry[] {
    return [...this.entries.values()];
  }

  getUnanswered(): QueueEntry[] {
    return this.getAll().filter(({ answer }) => answer === undefined);
  }

  getWaiting(): QueueEntry[] {
    return this.getUnanswered().filter((entry) => entry !== this.current);
  }

  finishCurrent(entry: QueueEntry): void {
    if (this.current === entry) this.current = undefined;
  }

  remove(entry: QueueEntry): void {
    const key = requestKey(entry.request);
    this.entries.delete(key);
    if (entry.answer !== undefined) this.finished.add(key);
    this.finishCurrent(entry);
  }

  /** Puts the stored requests before those that were already added. */
  async load(): Promise<void> {
    const texts = await generalStorage.multiGet([...OLDER_KEYS, QUEUE_KEY]);
    const stored = texts
      .flatMap(([, text]) => parseJson(text, (list: StoredEntry[]) => list.map(readEntry)) ?? [])
      .filter(({ request, timestamp }) => request.topic && request.id && timestamp > 0)
      .map((entry) => [requestKey(entry.request), entry] as const);
    this.entries = new Map([...stored, ...this.entries, ...stored]);
  }

  async save(): Promise<void> {
    const entries = this.getAll().flatMap((entry) => toJson(entry) ?? []);
    if (entries.length > 0) await generalStorage.setItem(QUEUE_KEY, `[${entries.join()}]`);
    await generalStorage.multiRemove(entries.length > 0 ? OLDER_KEYS : [...OLDER_KEYS, QUEUE_KEY]);
  }
}

/** Undefined if the dApp has sent lists that are nested too deeply to be written: the others are stored nevertheless. */
function toJson({ request, timestamp, answer }: QueueEntry): string | undefined {
  const { params, ...identity } = request;
  try {
    return JSON.stringify(
      answer === undefined ? { ...request, timestamp } : { ...identity, timestamp, answer },
    );
  } catch {
    return undefined;
  }
}

function readEntry(stored: StoredEntry | null): QueueEntry {
  const { timestamp = 0, result, answer = result, request, ...flat } = Object(stored);
  return { request: request ?? flat, timestamp, answer };
}
