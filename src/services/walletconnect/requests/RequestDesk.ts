import { USER_REJECTED } from '@/services/walletconnect/config';
import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { TimerSlot } from '@/utils/async/TimerSlot';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { errorMessage } from '@/utils/errors/errorMessage';
import { Deliveries } from './Deliveries';
import { RefusalRow } from './RefusalRow';
import { requestKey, TransactionRequestQueue } from './TransactionRequestQueue';

type Request = WalletConnectRequestEvent;

interface Outside {
  sendResult(request: Request, result: SignedEntries): Promise<void>;
  sendError(request: Request, message: string): Promise<void>;
  /** Whether its dApp still waits for an answer. */
  isAwaited(request: Request): boolean;
  /** Another request has its turn, or none. */
  onTurn(): void;
}

/** How long somebody who has signed waits to hear that the dApp has it. */
const PATIENCE = 8_000;

/**
 * The one way in and out for the requests of both versions. However often a request is reported, it gets one
 * turn and one answer; one that can't get a turn gets an error.
 */
export class RequestDesk {
  readonly refusals = new RefusalRow();
  private readonly queue = new TransactionRequestQueue();
  /** Requests that have their answer, or whose answer is on its way. */
  private readonly answered = new Set<string>();
  private readonly deliveries: Deliveries;
  private readonly deadline = new TimerSlot();
  private readonly inOrder = taskQueue();
  private state: 'preparing' | 'open' | 'closed' = 'preparing';
  private announced?: Request;

  constructor(private readonly outside: Outside) {
    this.deliveries = new Deliveries(outside);
    // Nothing is stored before the last run's requests are known
    this.inOrder(() => Promise.all([this.queue.load(), this.deliveries.load()])).catch((error) => {
      console.error('Failed to read requests:', error);
    });
  }

  get current(): Request | undefined {
    return this.announced;
  }

  get unansweredCount(): number {
    return this.queue.getAll().length;
  }

  isAnswered(request: Request): boolean {
    return this.answered.has(requestKey(request)) || this.deliveries.has(request);
  }

  /** Gives turns from now on, to what is still awaited: first what the last run left, then what has come since. */
  async open(): Promise<void> {
    await this.inOrder(async () => {});
    if (this.state !== 'preparing') return;
    this.state = 'open';
    this.deliveries.resume();
    this.endTurns((request) => this.isAnswered(request) || !this.outside.isAwaited(request));
  }

  /** Stores it at once, whenever its turn may come: a bridge delivers a request only once. */
  receive(request: Request): void {
    if (this.state === 'closed' || this.queue.has(request) || this.isAnswered(request)) return;
    if (this.state === 'open') this.refuseOverdue();
    try {
      this.queue.enqueue(request);
    } catch (error) {
      void this.refuse(request, errorMessage(error));
    }
    this.moveOn();
  }

  /**
   * What was signed was signed: it can't be refused any more, and goes on its way until the dApp has it. Tells
   * whether it has arrived by now. Fails when the dApp no longer waits for it.
   */
  async approve(request: Request, result: SignedEntries): Promise<boolean> {
    if (!this.isCurrent(request) || this.isAnswered(request)) throw new NotAwaited();
    this.answered.add(requestKey(request));
    this.refusals.end();
    const isDelivered = await withTimeLimit(this.deliveries.start(request, result), PATIENCE);
    this.endTurn(request);
    if (isDelivered === false) throw new NotAwaited();
    return isDelivered === true;
  }

  /** Ends the request's turn in any case. Tells whether this rejection was sent. */
  async reject(request: Request, message = USER_REJECTED.message): Promise<boolean> {
    if (!this.isCurrent(request) || this.isAnswered(request)) return false;
    this.refusals.add(request.topic);
    const sending = this.refuse(request, message);
    this.store(); // a relay may be silent for long, and the app may end meanwhile
    const isSent = await sending;
    this.endTurn(request);
    return isSent;
  }

  /** Forgets requests that nobody waits for any more. */
  drop(matches: (request: Request) => boolean): void {
    void this.deliveries.drop(matches);
    this.endTurns(matches);
  }

  /** For good. Completes when nothing more will be stored. */
  async close(): Promise<void> {
    this.endTurns(() => true);
    this.state = 'closed';
    await this.deliveries.drop(() => true);
    await this.inOrder(async () => {});
  }

  private isCurrent(request: Request): boolean {
    return !!this.current && requestKey(this.current) === requestKey(request);
  }

  private endTurn(request: Request): void {
    this.endTurns((other) => requestKey(other) === requestKey(request));
  }

  private endTurns(matches: (request: Request) => boolean): void {
    if (this.state !== 'open') return;
    this.queue.remove(matches);
    this.moveOn();
  }

  private moveOn(): void {
    if (this.state === 'open') {
      this.refuseOverdue();
      this.queue.advance();
      this.watchDeadline();
    }
    this.store();
    if (this.state === 'open') this.announceTurn();
  }

  private store(): void {
    const isRefused = (request: Request) =>
      this.answered.has(requestKey(request)) && !this.deliveries.has(request);
    this.inOrder(() => this.queue.save(isRefused)).catch((error) => {
      console.error('Failed to store requests:', error);
    });
  }

  private watchDeadline(): void {
    const next = this.queue.nextDeadline();
    if (next) this.deadline.start(() => this.moveOn(), next - Date.now());
    else this.deadline.stop();
  }

  private announceTurn(): void {
    if (this.announced === this.queue.current) return;
    this.announced = this.queue.current;
    this.outside.onTurn();
  }

  private refuseOverdue(): void {
    for (const request of this.queue.removeOverdue()) {
      void this.refuse(request, 'The request expired while it waited for its turn');
    }
  }

  private async refuse(request: Request, message: string): Promise<boolean> {
    const sending = this.outside.sendError(request, message).then(
      () => true,
      (error) => {
        console.error('Failed to reject request:', error);
        return false;
      },
    );
    this.answered.add(requestKey(request));
    return sending;
  }
}

class NotAwaited extends Error {
  constructor() {
    super('The dApp no longer waits for this request');
  }
}
