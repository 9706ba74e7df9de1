import { statusOf } from '@/services/network/api/failures';
import { createLimiter } from '@/utils/async/limiter';
import { wait } from '@/utils/async/wait';
import { getCauseChain } from '@/utils/errors/errorCauses';

const ASKED_AT_ONCE = 8;
/** "Too many requests" and "unavailable" say that the same question may be answered a little later. */
const REFUSALS = [429, 503];
const MOST_ATTEMPTS = 5;
const FIRST_PAUSE = 1_000;
const FIRST_GAP = 25;
const LONGEST_GAP = 1_000;
/** After so many refusals without an answer between them, the server is left alone for a while. */
const MOST_REFUSALS = 4;
const REST = 5_000;

/** Keeps many questions within what a server takes: once it refuses one, all wait and then come slower. */
export class RateLimit {
  private readonly queued = createLimiter(ASKED_AT_ONCE);
  private gap = 0;
  private next = 0;
  private slowedAt = 0;
  private refusals = 0;
  private restsUntil = 0;

  /** Asks when it is this question's turn, and again when the server refuses it only for now. */
  ask<T>(question: () => Promise<T>): Promise<T> {
    return this.queued(async () => {
      for (let attempt = 1; ; attempt += 1) {
        const askedAt = await this.turn();
        try {
          const answer = await question();
          this.refusals = 0;
          return answer;
        } catch (error) {
          const isRefused = getCauseChain(error).some((cause) =>
            REFUSALS.includes(statusOf(cause) ?? 0),
          );
          if (isRefused) this.slowDown(askedAt);
          if (!isRefused || attempt === MOST_ATTEMPTS) throw error;
        }
      }
    });
  }

  /** Waits for the moment of the next question, and gives it. Fails while the server is left alone. */
  private async turn(): Promise<number> {
    this.checkRest();
    const now = performance.now();
    const moment = Math.max(now, this.next);
    this.next = moment + this.gap;
    if (moment > now) await wait(moment - now);
    this.checkRest();
    return performance.now();
  }

  /** Questions that were under way together are refused together: that counts once. */
  private slowDown(askedAt: number): void {
    const now = performance.now();
    if (askedAt <= this.slowedAt) return;
    this.slowedAt = now;
    this.refusals += 1;
    this.gap = Math.min(Math.max(2 * this.gap, FIRST_GAP), LONGEST_GAP);
    this.next = now + FIRST_PAUSE * this.refusals;
    if (this.refusals < MOST_REFUSALS) return;
    this.restsUntil = now + REST;
    this.refusals = 0;
    this.next = now;
  }

  private checkRest(): void {
    if (performance.now() < this.restsUntil)
      throw new Error('The server refuses too many questions');
  }
}
