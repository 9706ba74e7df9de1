/** How an answer goes wrong. */
export type Trouble =
  | { kind: 'slow'; ms: number }
  | { kind: 'status'; status: number; message?: string }
  /** Half of the real answer, then nonsense */
  | { kind: 'garbled' }
  /** Wherever these fields stand in the real answer, they hold these values */
  | { kind: 'lie'; fields: Record<string, unknown> }
  /** It goes on as long as somebody listens */
  | { kind: 'endless' }
  /** Half of the real answer, then the connection ends */
  | { kind: 'cut' }
  /** The connection ends before the request is handled */
  | { kind: 'dropped' }
  /** The request is handled, and then the connection ends without an answer */
  | { kind: 'lost' };

export type Fault = Trouble & {
  /** Where: the path, in which * stands for any text */
  path: string;
  /** Any method when absent */
  method?: string;
  /** How many requests it meets; every one until cleared when absent */
  times?: number;
  /** It spares so many requests in each second */
  sparing?: number;
};

export class Faults {
  #faults: Fault[] = [];
  /** How many requests a fault spared in this second */
  #spared = new Map<Fault, { second: number; count: number }>();

  get all(): readonly Fault[] {
    return this.#faults;
  }

  add(fault: Fault): void {
    this.#faults.push({ ...fault });
  }

  clear(): void {
    this.#faults = [];
    this.#spared.clear();
  }

  /** The oldest fault that meets this request, used up once. */
  take(method: string, path: string): Fault | undefined {
    if (path.startsWith('/control/')) return undefined; // or trouble everywhere could not be ended
    const fault = this.#faults.find(
      (fault) =>
        (fault.method ?? method) === method && matches(fault.path, path) && !this.#spares(fault),
    );
    if (fault?.times !== undefined && --fault.times <= 0)
      this.#faults = this.#faults.filter((other) => other !== fault);
    return fault;
  }

  #spares(fault: Fault): boolean {
    if (fault.sparing === undefined) return false;
    const second = Math.floor(Date.now() / 1000);
    const last = this.#spared.get(fault);
    const count = last?.second === second ? last.count + 1 : 1;
    this.#spared.set(fault, { second, count });
    return count <= fault.sparing;
  }
}

const matches = (pattern: string, path: string): boolean =>
  new RegExp(`^${pattern.split('*').map(escape).join('.*')}$`).test(path);

const escape = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
