const MEMORY = 60_000;

/** The refusals of one dApp's requests, as long as each soon follows the one before. */
export class RefusalRow {
  private topic = '';
  private length = 0;
  private at = 0;

  add(topic: string): void {
    const goesOn = this.topic === topic && Date.now() - this.at < MEMORY;
    this.length = goesOn ? this.length + 1 : 1;
    this.topic = topic;
    this.at = Date.now();
  }

  lengthFor(topic: string): number {
    return this.topic === topic ? this.length : 0;
  }

  end(): void {
    this.length = 0;
  }
}
