import { statusOf } from '@/services/network/api/failures';
import { createLimiter } from '@/utils/async/limiter';
import { wait } from '@/utils/async/wait';
import { getCauseChain } from '@/utils/errors/errorCauses';

const MAX_CONCURRENT = 8;
/** "Too many requests" and "unavailable": the same request may succeed a little later. */
const RETRYABLE_STATUSES = [429, 503];
const MAX_ATTEMPTS = 5;
/** Milliseconds, as all times here. After each further refusal in a row the pause is longer by as much. */
const BACKOFF = 1_000;
const MIN_INTERVAL = 25;
const MAX_INTERVAL = 1_000;
/** After this many refusals in a row, all requests fail at once until the cooldown is over. */
const MAX_REFUSALS = 4;
const COOLDOWN = 5_000;

/**
 * Adapts the rate of requests to a server's limit: after each refusal all requests pause, then continue more slowly.
 */
export class RateLimit {
  private readonly limitConcurrency = createLimiter(MAX_CONCURRENT);
  private interval = 0;
  private nextSlot = 0;
  private lastSlowdownAt = 0;
  private consecutiveRefusals = 0;
  private cooldownEnd = 0;

  /** Runs the request as soon as the rate allows, and retries it when the server refuses it for now. */
  run<T>(request: () => Promise<T>): Promise<T> {
    return this.limitConcurrency(async () => {
      for (let attempt = 1; ; attempt += 1) {
        const sentAt = await this.waitForSlot();
        try {
          const response = await request();
          this.consecutiveRefusals = 0;
          return response;
        } catch (error) {
          const isRefused = getCauseChain(error).some((cause) =>
            RETRYABLE_STATUSES.includes(statusOf(cause) ?? 0),
          );
          if (isRefused) this.slowDown(sentAt);
          if (!isRefused || attempt === MAX_ATTEMPTS) throw error;
        }
      }
    });
  }

  /** Returns the time at which the request may be sent. Throws during a cooldown. */
  private async waitForSlot(): Promise<number> {
    this.assertNotCoolingDown();
    const now = performance.now();
    const slot = Math.max(now, this.nextSlot);
    this.nextSlot = slot + this.interval;
    if (slot > now) await wait(slot - now);
    this.assertNotCoolingDown();
    return performance.now();
  }

  /** Requests that were already sent at the last slowdown don't count: they were refused for the same reason. */
  private slowDown(sentAt: number): void {
    const now = performance.now();
    if (sentAt <= this.lastSlowdownAt) return;
    this.lastSlowdownAt = now;
    this.consecutiveRefusals += 1;
    this.interval = Math.min(Math.max(2 * this.interval, MIN_INTERVAL), MAX_INTERVAL);
    this.nextSlot = now + BACKOFF * this.consecutiveRefusals;
    if (this.consecutiveRefusals < MAX_REFUSALS) return;
    this.cooldownEnd = now + COOLDOWN;
    this.consecutiveRefusals = 0;
    this.nextSlot = now;
  }

  private assertNotCoolingDown(): void {
    if (performance.now() < this.cooldownEnd)
      throw new Error('The server refuses too many requests');
  }
}
