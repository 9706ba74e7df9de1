import type Transport from '@ledgerhq/hw-transport';

export class ConnectionCancelledError extends Error {
  override readonly name = 'ConnectionCancelledError';

  constructor() {
    super('Connection cancelled');
  }
}

/** An ongoing connection to a device, until it succeeds, fails or is cancelled. Several callers can wait for it. */
export class ConnectionAttempt {
  isCancelled = false;
  /** The number of callers that wait for the outcome. */
  waiterCount = 0;
  outcome!: Promise<Transport>;
  /** Resolves when the attempt has ended, whether it succeeded or not. */
  ended!: Promise<unknown>;
  cancel!: () => void;
  readonly cancelled = new Promise<void>((resolve) => {
    this.cancel = () => {
      this.isCancelled = true;
      resolve();
    };
  });

  constructor(readonly deviceId: string) {}

  start(work: () => Promise<Transport>): void {
    this.outcome = work();
    this.ended = this.outcome.catch(() => undefined);
  }

  throwIfCancelled(): void {
    if (this.isCancelled) throw new ConnectionCancelledError();
  }

  /** Waits for the work, but rejects as soon as the attempt is cancelled. */
  async unlessCancelled<T>(work: Promise<T>): Promise<T | void> {
    const result = await Promise.race([work, this.cancelled]);
    this.throwIfCancelled();
    return result;
  }
}
