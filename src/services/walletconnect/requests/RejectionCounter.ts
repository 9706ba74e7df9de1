const MAX_GAP_MS = 60_000;

/**
 * Counts how many requests of each connection the user has rejected in a row, with less than a minute between them. One
 * dApp may have several connections, and use them in turns.
 */
export class RejectionCounter {
  private readonly rows = new Map<string, { count: number; lastTime: number }>();

  add(topic: string): void {
    const row = this.rows.get(topic);
    const isInRow = row && Date.now() - row.lastTime < MAX_GAP_MS;
    this.rows.set(topic, { count: isInRow ? row.count + 1 : 1, lastTime: Date.now() });
  }

  countFor(topic: string): number {
    return this.rows.get(topic)?.count ?? 0;
  }

  reset(): void {
    this.rows.clear();
  }
}
