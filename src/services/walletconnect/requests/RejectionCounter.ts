const MAX_GAP_MS = 60_000;

/** Counts how many requests of the same dApp the user has rejected in a row, with less than a minute between them. */
export class RejectionCounter {
  private topic = '';
  private count = 0;
  private lastTime = 0;

  add(topic: string): void {
    const isInRow = this.topic === topic && Date.now() - this.lastTime < MAX_GAP_MS;
    this.count = isInRow ? this.count + 1 : 1;
    this.topic = topic;
    this.lastTime = Date.now();
  }

  countFor(topic: string): number {
    return this.topic === topic ? this.count : 0;
  }

  reset(): void {
    this.count = 0;
  }
}
