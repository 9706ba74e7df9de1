import { statusOf } from '@/services/network/api/failures';
import { createLimiter } from '@/utils/async/limiter';
import { wait } from '@/utils/async/wait';
import { getCauseChain } from '@/utils/errors/errorCauses';

const MAX_CONCURRENT = 8;
/** "Too many requests" and "unavailable" say that the same question may be answered a little later. */
const RETRYABLE_STATUSES = [429, 503];
const MAX_ATTEMPTS = 5;
const BACKOFF = 1_000;
const MIN_INTERVAL = 25;
const MAX_INTERVAL = 1_000;
/** After so many refusals without an answer between them, the server is left alone for a while. */
const MAX_REFUSALS = 4;
const COOLDOWN = 5_000;

/** Keeps many questions within what a server takes: once it refuses one, all wait and then come slower. */
export class RateLimit {
  private readonly limitConcurrency = createLimiter(MAX_CONCURRENT);
  private interval = 0;
  private nextSlot = 0;
  private lastSlowdownAt = 0;
  private consecutiveRefusals = 0;
  private cooldownEnd = 0;

  /** Asks when it is this question's turn, and again when the server refuses it only for now. */
  run<T>(question: () => Promise<T>): Promise<T> {
    return this.limitConcurrency(async () => {
      for (let attempt = 1; ; attempt += 1) {
        const askedAt = await this.waitForSlot();
        try {
          const answer = await question();
          this.consecutiveRefusals = 0;
          return answer;
        } catch (error) {
          const isRefused = getCauseChain(error).some((cause) =>
            RETRYABLE_STATUSES.includes(statusOf(cause) ?? 0),
          );
          if (isRefused) this.slowDown(askedAt);
          if (!isRefused || attempt === MAX_ATTEMPTS) throw error;
        }
      }
    });
  }

  /** Waits for the moment of the next question, and gives it. Fails while the server is left alone. */
  private async waitForSlot(): Promise<number> {
    this.assertNotCoolingDown();
    const now = performance.now();
    const moment = Math.max(now, this.nextSlot);
    this.nextSlot = moment + this.interval;
    if (moment > now) await wait(moment - now);
    this.assertNotCoolingDown();
    return performance.now();
  }

  /** Questions that were under way together are refused together: that counts once. */
  private slowDown(askedAt: number): void {
    const now = performance.now();
    if (askedAt <= this.lastSlowdownAt) return;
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
      throw new Error('The server refuses too many questions');
  }
}
