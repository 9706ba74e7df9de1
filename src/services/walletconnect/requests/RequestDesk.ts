import { USER_REJECTED } from '@/services/walletconnect/config';
import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { TimerSlot } from '@/utils/async/TimerSlot';
import { errorMessage } from '@/utils/errors/errorMessage';
import { requestKey, TransactionRequestQueue } from './TransactionRequestQueue';

type Request = WalletConnectRequestEvent;

interface Outside {
  sendResult(request: Request, result: SignedEntries): Promise<void>;
  sendError(request: Request, message: string): Promise<void>;
  /** Another request has its turn, or none. */
  onTurn(): void;
}

/**
 * The one way in and out for the requests of both versions. However often a request is reported, it gets one
 * turn and one answer; one that can't get a turn gets an error.
 */
export class RequestDesk {
  private readonly queue = new TransactionRequestQueue();
  /** Requests that have their answer, or whose answer is on its way. */
  private readonly answers = new Map<string, Promise<void>>();
  private readonly deadline = new TimerSlot();
  private readonly inOrder = taskQueue();
  private state: 'preparing' | 'open' | 'closed' = 'preparing';
  private announced?: Request;

  constructor(private readonly outside: Outside) {
    // Nothing is stored before the last run's requests are known
    this.inOrder(() => this.queue.load()).catch((error) => {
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
    return this.answers.has(requestKey(request));
  }

  /** Gives turns from now on, to what `isAwaited` holds for: first what the last run left, then what has come since. */
  async open(isAwaited: (request: Request) => boolean): Promise<void> {
    await this.inOrder(async () => {});
    if (this.state !== 'preparing') return;
    this.state = 'open';
    this.drop((request) => !isAwaited(request));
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

  /** When this fails the request keeps its turn, to be signed again or rejected. */
  async approve(request: Request, result: SignedEntries): Promise<void> {
    const key = requestKey(request);
    if (!this.isCurrent(request) || this.answers.has(key)) {
      throw new Error('The dApp no longer waits for this request');
    }
    const sending = this.outside.sendResult(request, result);
    this.answers.set(
      key,
      sending.catch(() => void this.answers.delete(key)),
    );
    await sending;
    this.drop((other) => requestKey(other) === key);
  }

  /** Ends the request's turn in any case. Tells whether this rejection was sent. */
  async reject(request: Request, message = USER_REJECTED.message): Promise<boolean> {
    const key = requestKey(request);
    // Signatures on their way decide: only if they fail is there anything to reject
    if (this.answers.has(key)) await this.answers.get(key);
    if (!this.isCurrent(request) || this.answers.has(key)) return false;
    const isSent = await this.refuse(request, message);
    this.drop((other) => requestKey(other) === key);
    return isSent;
  }

  /** Removes requests without an answer: for those that have one, or that nobody waits for any more. */
  drop(matches: (request: Request) => boolean): void {
    if (this.state !== 'open') return;
    this.queue.remove(matches);
    this.moveOn();
  }

  /** For good. Completes when nothing more will be stored. */
  async close(): Promise<void> {
    this.drop(() => true);
    this.state = 'closed';
    await this.inOrder(async () => {});
  }

  private isCurrent(request: Request): boolean {
    return !!this.current && requestKey(this.current) === requestKey(request);
  }

  private moveOn(): void {
    const { queue } = this;
    const isOpen = this.state === 'open';
    if (isOpen) {
      this.refuseOverdue();
      queue.advance();
    }
    this.inOrder(() => queue.save()).catch((error) => {
      console.error('Failed to store requests:', error);
    });
    if (!isOpen) return;
    const next = queue.nextDeadline();
    if (next) this.deadline.start(() => this.moveOn(), next - Date.now());
    else this.deadline.stop();
    if (this.announced === queue.current) return;
    this.announced = queue.current;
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
    this.answers.set(requestKey(request), Promise.resolve());
    return sending;
  }
}
