import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { taskQueue } from '@/utils/async/taskQueue';

export const MAX_PIN_ATTEMPTS = 5;
const PAUSE = 30_000;

/** Counts wrong PINs. After too many none is checked for a while, and then the count starts anew. */
export class PinAttempts {
  private count = 0;
  private lastWrong = 0; // by the uptime: whoever holds the phone can set its clock
  private readonly listeners = new Set<() => void>();
  private readonly pauseEnd = new RestartableTimer();
  private readonly runExclusive = taskQueue();

  get wrongPins(): number {
    return this.isPaused || this.count < MAX_PIN_ATTEMPTS ? this.count : 0;
  }

  get left(): number {
    return MAX_PIN_ATTEMPTS - this.wrongPins;
  }

  get isPaused(): boolean {
    return this.pauseLeft > 0;
  }

  /**
   * False for a wrong PIN, and during a pause for every PIN. One that could not be checked is no attempt. What
   * is wrong counts even if nobody waits for the answer any more, and before the next one is checked.
   */
  check(isRight: () => Promise<boolean>): Promise<boolean> {
    return this.runExclusive(async () => {
      if (this.isPaused) return false;
      if (await isRight()) {
        this.forget();
        pinAttempts.forget();
        return true;
      }
      const count = this.wrongPins + 1;
      this.lastWrong = performance.now();
      this.change(count);
      return false;
    });
  }

  forget(): void {
    this.change(0);
  }

  /** Tells of each change of the count, the end of a pause included. */
  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    this.awaitPauseEnd();
    return () => {
      this.listeners.delete(listener);
      this.awaitPauseEnd();
    };
  };

  /** Some phones' timers follow the clock: once that was changed they end too early, or far too late. */
  lookAgain = (): void => {
    this.awaitPauseEnd();
    for (const listener of [...this.listeners]) listener();
  };

  private get pauseLeft(): number {
    return this.count < MAX_PIN_ATTEMPTS ? 0 : this.lastWrong + PAUSE - performance.now();
  }

  private change(count: number): void {
    this.count = count;
    this.lookAgain();
  }

  private awaitPauseEnd(): void {
    if (this.isPaused && this.listeners.size > 0)
      this.pauseEnd.start(this.lookAgain, this.pauseLeft);
    else this.pauseEnd.stop();
  }
}

/**
 * For every place inside the unlocked app: whoever borrows the phone gets no new tries by opening another
 * screen, or the same one again. The right PIN ends this count wherever it is entered, on the lock screen too.
 */
export const pinAttempts = new PinAttempts();
