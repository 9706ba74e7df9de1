import { wait } from '@/utils/async/wait';

const FIRST_PAUSE = 1_000;
const FIRST_GAP = 25;
const LONGEST_GAP = 1_000;
/** After so many refusals without an answer between them, the server is left alone for a while. */
const MOST_REFUSALS = 4;
const REST = 5_000;

/** Keeps many questions within what a server takes: once it refuses one, all wait and then come slower. */
export class Pace {
  private gap = 0;
  private next = 0;
  private slowedAt = 0;
  private refusals = 0;
  private restsUntil = 0;

  /** Waits for the moment of the next question, and gives it. Fails while the server is left alone. */
  async turn(): Promise<number> {
    this.checkRest();
    const now = Date.now();
    const moment = Math.max(now, this.next);
    this.next = moment + this.gap;
    if (moment > now) await wait(moment - now);
    this.checkRest();
    return Date.now();
  }

  keep(): void {
    this.refusals = 0;
  }

  /** Questions that were under way together are refused together: that counts once. */
  slowDown(askedAt: number): void {
    const now = Date.now();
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
    if (Date.now() < this.restsUntil) throw new Error('The server refuses too many questions');
  }
}
