import { USER_REJECTED } from '@/services/walletconnect/config';
import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RejectionCounter } from './RejectionCounter';
import {
  type SignaturesOrError,
  type QueueEntry,
  requestKey,
  TransactionRequestQueue,
} from './TransactionRequestQueue';

type Request = WalletConnectRequestEvent;

interface RequestCallbacks {
  send(request: Request, answer: SignaturesOrError): Promise<void>;
  /** Whether the dApp still waits for an answer. */
  isAwaited(request: Request): boolean;
  /** `current` may have changed. */
  onCurrentChange(): void;
  /** These requests have ended, although the user has not answered them. */
  onUnanswered(requests: Request[]): void;
}

/** "unclear": the dApp has stopped waiting while they were being sent, perhaps because they had arrived. */
export type Delivery = 'received' | 'onItsWay' | 'unclear';

const MAX_QUEUE_SIZE = 10;
const MAX_QUEUE_TIME_MS = 60_000;
/**
 * Version 1 requests don't expire, so a request that was on screen when the app was closed must not be shown for ever.
 */
const MAX_AGE_AT_START_MS = 15 * 60_000;
/** How long the user waits for the confirmation that the dApp has received the answer. */
const MAX_DELIVERY_WAIT_MS = 8_000;
const RETRY_DELAY_MS = 5_000;
/** Signed transactions have expired by then. */
const MAX_ANSWER_AGE_MS = 60 * 60_000;

const EXPIRED = 'The request expired while it waited for its turn';
const FULL = 'Transaction request queue is full. Please process pending requests first.';

const isOlder = ({ timestamp }: QueueEntry, age: number) => Date.now() - timestamp > age;

/**
 * Handles the requests of both versions, one at a time. Each request is shown once and answered once, even if it
 * arrives several times. Requests that wait too long, or for which the queue has no room, are answered with an error.
 *
 * An answer is stored before it is sent, and can't be changed afterwards: even if sending it seems to fail, the dApp
 * may have received it. It is sent again until it arrives.
 */
export class RequestHandler {
  readonly rejections = new RejectionCounter();
  private readonly queue = new TransactionRequestQueue();
  private readonly expiryTimer = new RestartableTimer();
  private readonly runExclusive = taskQueue();
  private nextWrite?: Promise<void>;
  private state: 'preparing' | 'open' | 'closed' = 'preparing';

  constructor(private readonly callbacks: RequestCallbacks) {
    // The first task in the queue, so that nothing is stored before the old requests are loaded
    this.runExclusive(() => this.queue.load()).catch((error) => {
      console.error('Failed to read requests:', error);
    });
  }

  get current(): Request | undefined {
    return this.queue.current?.request;
  }

  get unansweredCount(): number {
    return this.queue.getUnanswered().length;
  }

  /** Starts to show requests that dApps still wait for, those from before the restart first. */
  async open(): Promise<void> {
    await this.runExclusive(async () => {});
    if (this.state !== 'preparing') return;
    this.state = 'open';
    const [first] = this.queue.getUnanswered();
    if (first && !isOlder(first, MAX_AGE_AT_START_MS)) this.queue.current = first;
    this.drop((request) => !this.callbacks.isAwaited(request));
    for (const entry of this.queue.getAll()) if (entry.answer) void this.deliver(entry);
  }

  /** The request is stored immediately, as a bridge delivers it only once. */
  receive(request: Request): void {
    if (this.state === 'closed' || this.queue.has(request)) return;
    this.queue.enqueue(request);
    this.updateQueue();
  }

  /** Rejects if the dApp no longer waits for the signatures, so that they were not sent. */
  async approve(request: Request, result: SignedEntries): Promise<Delivery> {
    const entry = this.findAnswerable(request);
    if (!entry) throw new NotAwaitedError();
    this.rejections.reset();
    const delivery = await this.answer(entry, result);
    this.finishCurrent(entry);
    if (delivery === 'notSent') throw new NotAwaitedError();
    return delivery;
  }

  /** The next request is shown immediately. Resolves to true if the dApp has received this rejection. */
  async reject(request: Request, message = USER_REJECTED.message): Promise<boolean> {
    const entry = this.findAnswerable(request);
    if (!entry) return false;
    this.rejections.add(request.topic);
    const sending = this.answer(entry, message);
    this.finishCurrent(entry);
    return (await sending) === 'received';
  }

  /** Removes requests that no dApp waits for. Ignored until `open`, as not all connections are known before. */
  drop(matches: (request: Request) => boolean): void {
    if (this.state !== 'open') return;
    this.reportUnanswered(this.queue.getUnanswered().filter(({ request }) => matches(request)));
    this.remove(matches);
  }

  /** Can't be undone. Resolves when nothing more will be stored. */
  async close(): Promise<void> {
    await this.runExclusive(async () => {});
    this.remove(() => true);
    this.state = 'closed';
    await this.runExclusive(async () => {});
  }

  private findAnswerable(request: Request): QueueEntry | undefined {
    const { current } = this.queue;
    const isCurrent =
      current && !current.answer && requestKey(current.request) === requestKey(request);
    return isCurrent ? current : undefined;
  }

  private remove(matches: (request: Request) => boolean): void {
    for (const entry of this.queue.getAll()) if (matches(entry.request)) this.queue.remove(entry);
    this.updateQueue();
  }

  private reportUnanswered(entries: QueueEntry[]): void {
    if (entries.length > 0) this.callbacks.onUnanswered(entries.map(({ request }) => request));
  }

  private finishCurrent(entry: QueueEntry): void {
    this.queue.finishCurrent(entry);
    this.updateQueue();
  }

  private updateQueue(): void {
    const { queue } = this;
    if (this.state === 'open') {
      const overdue = queue.getWaiting().filter((entry) => isOlder(entry, MAX_QUEUE_TIME_MS));
      this.reportUnanswered(overdue);
      for (const entry of overdue) void this.answer(entry, EXPIRED);
      queue.current ??= queue.getWaiting()[0];
      for (const entry of queue.getWaiting().slice(MAX_QUEUE_SIZE)) this.refuse(entry);
      this.scheduleExpiry();
    }
    void this.store();
    if (this.state === 'open') this.callbacks.onCurrentChange();
  }

  /** Sent only once, and not stored: a dApp may send thousands of requests. */
  private refuse(entry: QueueEntry): void {
    entry.answer = FULL;
    this.queue.remove(entry);
    this.callbacks.send(entry.request, FULL).catch((error) => {
      console.warn('A dApp could not be reached:', error);
    });
  }

  private scheduleExpiry(): void {
    const [next] = this.queue.getWaiting();
    if (!next) return this.expiryTimer.stop();
    this.expiryTimer.start(
      () => this.updateQueue(),
      next.timestamp + MAX_QUEUE_TIME_MS + 1 - Date.now(),
    );
  }

  private async answer(
    entry: QueueEntry,
    answer: SignaturesOrError,
  ): Promise<Delivery | 'notSent'> {
    Object.assign(entry, { answer, timestamp: Date.now() });
    await this.store();
    return (await withTimeLimit(this.deliver(entry), MAX_DELIVERY_WAIT_MS)) ?? 'onItsWay';
  }

  /** Sends the answer until the dApp has received it or no longer waits for it. */
  private async deliver(entry: QueueEntry): Promise<Delivery | 'notSent'> {
    const { request, answer } = entry;
    const isStillAwaited = () =>
      this.queue.getAll().includes(entry) &&
      !isOlder(entry, MAX_ANSWER_AGE_MS) &&
      this.callbacks.isAwaited(request);
    let delivery: Delivery | 'notSent' = 'notSent';
    while (delivery !== 'received' && isStillAwaited()) {
      try {
        await this.callbacks.send(request, answer!);
        delivery = 'received';
      } catch (error) {
        if (delivery === 'notSent') console.warn('A dApp could not be reached:', error);
        delivery = 'unclear';
        if (isStillAwaited()) await wait(RETRY_DELAY_MS);
      }
    }
    this.remove((other) => other === request);
    return delivery;
  }

  private async store(): Promise<void> {
    if (this.state === 'closed') return;
    // A write that has not begun yet will contain this change too: a dApp may send thousands of requests at once
    this.nextWrite ??= this.runExclusive(() => {
      this.nextWrite = undefined;
      return this.queue.save();
    }).catch((error) => console.error('Failed to store requests:', error));
    await this.nextWrite;
  }
}

class NotAwaitedError extends Error {
  constructor() {
    super('The dApp no longer waits for this request');
  }
}
