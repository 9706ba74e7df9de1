import type Transport from '@ledgerhq/hw-transport';

export class ConnectionCancelledError extends Error {
  override readonly name = 'ConnectionCancelledError';

  constructor() {
    super('Connection cancelled');
  }
}

/** One connect, from its first attempt to its success or its end. */
export class ConnectRun {
  isCancelled = false;
  /** How many want its outcome. */
  waiting = 0;
  outcome!: Promise<Transport>;
  /** Settles without failing. */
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

  assertCurrent(): void {
    if (this.isCancelled) throw new ConnectionCancelledError();
  }

  /** Stops waiting as soon as the run is cancelled. */
  async unlessCancelled<T>(work: Promise<T>): Promise<T | void> {
    const result = await Promise.race([work, this.cancelled]);
    this.assertCurrent();
    return result;
  }
}
