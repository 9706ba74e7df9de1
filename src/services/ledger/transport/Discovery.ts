import { toError } from '@/utils/errors/errorCauses';

/**
 * Searches for devices of one transport while it has users, which call `acquire` and `release`. If the search can't
 * start, this is tried again by `retry`, or when the first user after a time without any calls `acquire`.
 */
export class Discovery {
  private userCount = 0;
  private isEnabled = true;
  private starting?: Promise<void>;
  private stop?: () => void;
  /** Why the last search could not start. */
  failure?: Error;

  /** `start` returns a function that stops the search. */
  constructor(
    private readonly start: () => Promise<() => void>,
    private readonly onFailure: (error: Error) => void,
  ) {}

  async acquire(): Promise<void> {
    this.userCount++;
    if (this.userCount === 1) this.startSearch();
    await this.starting;
  }

  release(): void {
    if (this.userCount > 0) this.userCount--;
    this.stopIfUnused();
  }

  setEnabled(isEnabled: boolean): void {
    const isNew = isEnabled && !this.isEnabled;
    this.isEnabled = isEnabled;
    if (isNew && this.userCount > 0) this.startSearch();
    this.stopIfUnused();
  }

  /** Starts the search again if it could not start before. */
  retry(): void {
    if (this.userCount > 0) this.startSearch();
  }

  /** The search has ended by itself. */
  handleEnd(): void {
    this.stop = undefined;
  }

  private startSearch(): void {
    if (!this.isEnabled || this.stop || this.starting) return;
    this.failure = undefined;
    this.starting = this.run().finally(() => (this.starting = undefined));
  }

  private async run(): Promise<void> {
    try {
      this.stop = await this.start();
      this.stopIfUnused(); // it may have been released while the user was asked for permission
    } catch (error) {
      this.failure = toError(error);
      this.onFailure(this.failure);
    }
  }

  private stopIfUnused(): void {
    if (this.isEnabled && this.userCount > 0) return;
    this.stop?.();
    this.stop = undefined;
  }
}
