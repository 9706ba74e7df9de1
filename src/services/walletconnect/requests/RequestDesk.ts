import { USER_REJECTED } from '@/services/walletconnect/config';
import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RefusalRow } from './RefusalRow';
import {
  type Answer,
  type QueueEntry,
  requestKey,
  TransactionRequestQueue,
} from './TransactionRequestQueue';

type Request = WalletConnectRequestEvent;

interface Outside {
  send(request: Request, answer: Answer): Promise<void>;
  /** Whether its dApp still waits for an answer. */
  isAwaited(request: Request): boolean;
  /** Another request may have its turn, or none. */
  onTurn(): void;
}

const MAX_QUEUE_SIZE = 10;
const MAX_WAITING_TIME = 60_000;
/** Version 1 never withdraws a request. One that the app was closed over must not return for ever. */
const MAX_AGE_AT_START = 15 * 60_000;
/** How long somebody who has answered waits to hear that the dApp has it. */
const PATIENCE = 8_000;
const PAUSE = 5_000;
/** No network takes a signed transaction later than that. */
const MAX_AGE_OF_ANSWER = 60 * 60_000;

const EXPIRED = 'The request expired while it waited for its turn';
const FULL = 'Transaction request queue is full. Please process pending requests first.';

const isOlder = ({ timestamp }: QueueEntry, age: number) => Date.now() - timestamp > age;

/**
 * The one way in and out for the requests of both versions. However often a request is reported, it gets one
 * turn and one answer; one that can't get a turn gets an error. An answer is stored before it leaves and can't be
 * changed any more: a relay that is away or slow may have it all the same.
 */
export class RequestDesk {
  readonly refusals = new RefusalRow();
  private readonly queue = new TransactionRequestQueue();
  private readonly deadline = new RestartableTimer();
  private readonly runExclusive = taskQueue();
  private state: 'preparing' | 'open' | 'closed' = 'preparing';

  constructor(private readonly outside: Outside) {
    // Nothing is stored before the last run's requests are known
    this.runExclusive(() => this.queue.load()).catch((error) => {
      console.error('Failed to read requests:', error);
    });
  }

  get current(): Request | undefined {
    return this.queue.turn?.request;
  }

  get unansweredCount(): number {
    return this.queue.getUnanswered().length;
  }

  isAnswered(request: Request): boolean {
    const isOpen = this.queue.getUnanswered().some((entry) => entry.request === request);
    return this.queue.has(request) && !isOpen;
  }

  /** Gives turns from now on, to what is still awaited: first what the last run left, then what has come since. */
  async open(): Promise<void> {
    await this.runExclusive(async () => {});
    if (this.state !== 'preparing') return;
    this.state = 'open';
    const [first] = this.queue.getUnanswered();
    if (first && !isOlder(first, MAX_AGE_AT_START)) this.queue.turn = first;
    this.drop((request) => !this.outside.isAwaited(request));
    for (const entry of this.queue.getAll()) if (entry.answer) void this.deliver(entry);
  }

  /** Stores it at once, whenever its turn may come: a bridge delivers a request only once. */
  receive(request: Request): void {
    if (this.state === 'closed' || this.queue.has(request)) return;
    this.queue.enqueue(request);
    this.moveOn();
  }

  /** Tells whether the signatures have arrived by now. Fails when the dApp no longer waits for them. */
  async approve(request: Request, result: SignedEntries): Promise<boolean> {
    const entry = this.answerable(request);
    if (!entry) throw new NotAwaited();
    this.refusals.end();
    const isDelivered = await this.answer(entry, result);
    this.endTurn(entry);
    if (isDelivered === false) throw new NotAwaited();
    return isDelivered === true;
  }

  /** Ends the request's turn. Tells whether this rejection has arrived by now. */
  async reject(request: Request, message = USER_REJECTED.message): Promise<boolean> {
    const entry = this.answerable(request);
    if (!entry) return false;
    this.refusals.add(request.topic);
    const sending = this.answer(entry, message);
    this.endTurn(entry);
    return (await sending) === true;
  }

  /** Forgets requests that nobody waits for any more. While the app starts, not every connection is known. */
  drop(matches: (request: Request) => boolean): void {
    if (this.state === 'open') this.remove(matches);
  }

  /** For good. Completes when nothing more will be stored. */
  async close(): Promise<void> {
    await this.runExclusive(async () => {});
    this.remove(() => true);
    this.state = 'closed';
    await this.runExclusive(async () => {});
  }

  private answerable(request: Request): QueueEntry | undefined {
    const { turn } = this.queue;
    const isTurn = turn && !turn.answer && requestKey(turn.request) === requestKey(request);
    return isTurn ? turn : undefined;
  }

  private remove(matches: (request: Request) => boolean): void {
    for (const entry of this.queue.getAll()) if (matches(entry.request)) this.queue.remove(entry);
    this.moveOn();
  }

  private endTurn(entry: QueueEntry): void {
    this.queue.endTurn(entry);
    this.moveOn();
  }

  private moveOn(): void {
    const { queue } = this;
    if (this.state === 'open') {
      const overdue = queue.getWaiting().filter((entry) => isOlder(entry, MAX_WAITING_TIME));
      for (const entry of overdue) void this.answer(entry, EXPIRED);
      queue.turn ??= queue.getWaiting()[0];
      for (const entry of queue.getWaiting().slice(MAX_QUEUE_SIZE)) void this.answer(entry, FULL);
      this.watchDeadline();
    }
    void this.store();
    if (this.state === 'open') this.outside.onTurn();
  }

  private watchDeadline(): void {
    const [next] = this.queue.getWaiting();
    if (!next) return this.deadline.stop();
    this.deadline.start(() => this.moveOn(), next.timestamp + MAX_WAITING_TIME + 1 - Date.now());
  }

  /** Completes as `deliver` does, or with nothing while the answer is still on its way. */
  private async answer(entry: QueueEntry, answer: Answer): Promise<boolean | undefined> {
    Object.assign(entry, { answer, timestamp: Date.now() });
    await this.store();
    return withTimeLimit(this.deliver(entry), PATIENCE);
  }

  /** Completes when the dApp has its answer, or with false when it no longer waits for one. */
  private async deliver(entry: QueueEntry): Promise<boolean> {
    const { request, answer } = entry;
    const isWanted = () =>
      this.queue.getAll().includes(entry) &&
      !isOlder(entry, MAX_AGE_OF_ANSWER) &&
      this.outside.isAwaited(request);
    let isDelivered = false;
    for (let tries = 1; !isDelivered && isWanted(); tries++) {
      try {
        await this.outside.send(request, answer!);
        isDelivered = true;
      } catch (error) {
        if (tries === 1) console.warn('A dApp could not be reached:', error);
        await wait(PAUSE);
      }
    }
    this.remove((other) => other === request);
    return isDelivered;
  }

  private async store(): Promise<void> {
    if (this.state === 'closed') return;
    await this.runExclusive(() => this.queue.save()).catch((error) => {
      console.error('Failed to store requests:', error);
    });
  }
}

class NotAwaited extends Error {
  constructor() {
    super('The dApp no longer waits for this request');
  }
}
