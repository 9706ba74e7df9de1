import { toError } from '@/utils/errors/errorCauses';

/**
 * Looks for devices of one transport for as long as somebody wants it. A search that could not begin is
 * tried again once nobody wanted it any more and somebody does anew.
 */
export class Discovery {
  private holds = 0;
  private isEnabled = true;
  private starting?: Promise<void>;
  private stop?: () => void;
  /** Why the latest search could not begin. */
  failure?: Error;

  /** `start` gives the function that ends the search. */
  constructor(
    private readonly start: () => Promise<() => void>,
    private readonly onFailure: (error: Error) => void,
  ) {}

  async acquire(): Promise<void> {
    this.holds++;
    if (this.holds === 1) this.begin();
    await this.starting;
  }

  release(): void {
    if (this.holds > 0) this.holds--;
    this.endUnlessWanted();
  }

  setEnabled(isEnabled: boolean): void {
    const isNew = isEnabled && !this.isEnabled;
    this.isEnabled = isEnabled;
    if (isNew && this.holds > 0) this.begin();
    this.endUnlessWanted();
  }

  /** What kept the search from beginning may be gone. */
  retry(): void {
    if (this.holds > 0) this.begin();
  }

  /** The search has ended by itself. */
  ended(): void {
    this.stop = undefined;
  }

  private begin(): void {
    if (!this.isEnabled || this.stop || this.starting) return;
    this.failure = undefined;
    this.starting = this.run().finally(() => (this.starting = undefined));
  }

  private async run(): Promise<void> {
    try {
      this.stop = await this.start();
      this.endUnlessWanted(); // whoever wanted it may not have waited for the user's permission
    } catch (error) {
      this.failure = toError(error);
      this.onFailure(this.failure);
    }
  }

  private endUnlessWanted(): void {
    if (this.isEnabled && this.holds > 0) return;
    this.stop?.();
    this.stop = undefined;
  }
}
