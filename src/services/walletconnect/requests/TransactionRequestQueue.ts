import { appStorage } from '@/platform/storage/appStorage';
import type {
  QueuedTransactionRequest,
  WalletConnectRequestEvent,
} from '@/services/walletconnect/types';
import { parseJson } from '@/utils/json/parseJson';

const QUEUE_KEY = '@walletconnect_transaction_queue';
const CURRENT_KEY = '@walletconnect_current_request';

const MAX_QUEUE_SIZE = 10;
const MAX_WAITING_TIME = 60_000;
/** Version 1 never withdraws a request. One that the app was closed over must not return for ever. */
const MAX_AGE_AT_START = 15 * 60_000;

/** What names a request. A dApp chooses its ids, and one of version 1 may give several requests the same. */
export const requestKey = ({ topic, id, seal = '' }: WalletConnectRequestEvent): string =>
  `${topic}/${id}/${seal}`;

/**
 * The request whose turn it is, and those that wait behind it. It lives in memory, where every change is made
 * at once and in the order of the calls; the stored copy is for the next start.
 */
export class TransactionRequestQueue {
  /** It has no time limit: somebody may be reading it. */
  current?: QueuedTransactionRequest;
  private waiting: QueuedTransactionRequest[] = [];

  has(request: WalletConnectRequestEvent): boolean {
    return this.getAll().some((entry) => requestKey(entry) === requestKey(request));
  }

  enqueue(request: WalletConnectRequestEvent): void {
    if (this.waiting.length >= MAX_QUEUE_SIZE) {
      throw new Error('Transaction request queue is full. Please process pending requests first.');
    }
    this.waiting.push({ ...request, timestamp: Date.now() });
  }

  /** Gives the first that waits its turn, unless another has it. */
  advance(): void {
    this.current ??= this.waiting.shift();
  }

  /** Gives those that it has removed. */
  remove(matches: (entry: QueuedTransactionRequest) => boolean): QueuedTransactionRequest[] {
    const removed = this.getAll().filter(matches);
    this.waiting = this.waiting.filter((entry) => !removed.includes(entry));
    if (this.current && removed.includes(this.current)) this.current = undefined;
    return removed;
  }

  removeOverdue(): QueuedTransactionRequest[] {
    const now = Date.now();
    return this.remove((entry) => entry !== this.current && now >= overdueAt(entry));
  }

  /** When the next one will have waited too long. */
  nextDeadline(): number | undefined {
    return this.waiting[0] && overdueAt(this.waiting[0]);
  }

  /** What has been queued before stands behind what was stored. */
  async load(): Promise<void> {
    const [current = [], waiting = []] = (await appStorage.multiGet([CURRENT_KEY, QUEUE_KEY])).map(
      ([, text]) => parseJson(text, (list: QueuedTransactionRequest[]) => list.filter(isEntry)),
    );
    this.current = current.find(({ timestamp }) => Date.now() - timestamp <= MAX_AGE_AT_START);
    const early = this.waiting;
    // Among those that wait, an old one is overdue and gets its answer
    this.waiting = this.current ? waiting : [...current, ...waiting];
    this.waiting = [...this.waiting, ...early.filter((entry) => !this.has(entry))];
  }

  /** One write for both, so that no request is lost or doubled while it moves up. What is over is left out. */
  save(isOver: (entry: QueuedTransactionRequest) => boolean): Promise<void> {
    const open = this.getAll().filter((entry) => !isOver(entry));
    if (open.length === 0) return appStorage.multiRemove([CURRENT_KEY, QUEUE_KEY]);
    return appStorage.multiSet([
      [CURRENT_KEY, JSON.stringify(open.filter((entry) => entry === this.current))],
      [QUEUE_KEY, JSON.stringify(open.filter((entry) => entry !== this.current))],
    ]);
  }

  getAll(): QueuedTransactionRequest[] {
    return this.current ? [this.current, ...this.waiting] : this.waiting;
  }
}

const overdueAt = ({ timestamp }: QueuedTransactionRequest) => timestamp + MAX_WAITING_TIME + 1;

const isEntry = (entry: Partial<QueuedTransactionRequest> | null) =>
  typeof entry?.topic === 'string' && typeof entry.timestamp === 'number' && !!entry.id;
