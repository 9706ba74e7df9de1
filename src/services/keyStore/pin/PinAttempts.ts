import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { taskQueue } from '@/utils/async/taskQueue';

export const MAX_PIN_ATTEMPTS = 5;
/** Fewer are mistyped. After these, the owner may have forgotten the PIN, and learns what to do. */
export const ATTEMPTS_BEFORE_ADVICE = 3;
const LOCKOUT_MS = 30_000;

/** Counts wrong PINs. After too many, no PIN is accepted for a while, and then the count restarts at zero. */
export class PinAttempts {
  private count = 0;
  private lastFailureAt = 0; // from `performance.now()`, as the user can change the phone's clock
  private readonly listeners = new Set<() => void>();
  private readonly lockoutTimer = new RestartableTimer();
  private readonly runExclusive = taskQueue();

  get wrongPins(): number {
    return this.isLockedOut || this.count < MAX_PIN_ATTEMPTS ? this.count : 0;
  }

  get attemptsLeft(): number {
    return MAX_PIN_ATTEMPTS - this.wrongPins;
  }

  get isLockedOut(): boolean {
    return this.lockoutTimeLeft > 0;
  }

  /**
   * Returns false for a wrong PIN, and for every PIN during a lockout. A PIN that can't be checked doesn't count as an
   * attempt. Checks run one after another, so that parallel guesses can't exceed the limit.
   */
  check(verify: () => Promise<boolean>): Promise<boolean> {
    return this.runExclusive(async () => {
      if (this.isLockedOut) return false;
      if (await verify()) {
        this.reset();
        pinAttempts.reset();
        return true;
      }
      const count = this.wrongPins + 1;
      this.lastFailureAt = performance.now();
      this.setCount(count);
      return false;
    });
  }

  reset(): void {
    this.setCount(0);
  }

  /** Calls the listener when the count changes, and when a lockout ends. */
  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener);
    this.restartLockoutTimer();
    return () => {
      this.listeners.delete(listener);
      this.restartLockoutTimer();
    };
  };

  /** Call this when the app returns to the foreground: if the clock was changed, some phones' timers fire too late. */
  refresh = (): void => {
    this.restartLockoutTimer();
    for (const listener of [...this.listeners]) listener();
  };

  private get lockoutTimeLeft(): number {
    return this.count < MAX_PIN_ATTEMPTS ? 0 : this.lastFailureAt + LOCKOUT_MS - performance.now();
  }

  private setCount(count: number): void {
    this.count = count;
    this.refresh();
  }

  private restartLockoutTimer(): void {
    if (this.isLockedOut && this.listeners.size > 0)
      this.lockoutTimer.start(this.refresh, this.lockoutTimeLeft);
    else this.lockoutTimer.stop();
  }
}

/**
 * Shared by all screens of the unlocked app, so that opening another screen gives no new attempts. The right PIN resets
 * this count wherever it is entered, also on the lock screen.
 */
export const pinAttempts = new PinAttempts();
