export type FaultKind =
  | { kind: 'slow'; ms: number }
  | { kind: 'status'; status: number; message?: string }
  /** Half of the real response, followed by garbage */
  | { kind: 'garbled' }
  /** The real response with other values in these JSON fields */
  | { kind: 'altered'; fields: Record<string, unknown> }
  /** A response that never ends */
  | { kind: 'endless' }
  /** The connection ends after half of the real response */
  | { kind: 'truncated' }
  /** The connection ends before the request is handled */
  | { kind: 'dropped' }
  /** The connection ends after the request is handled, but before the response */
  | { kind: 'responseLost' };

export type Fault = FaultKind & {
  /** May contain * for any text */
  path: string;
  /** Default: any method */
  method?: string;
  /** The number of affected requests. Default: all until the faults are cleared */
  times?: number;
  /** The number of requests that succeed in each second, like a rate limit */
  allowedPerSecond?: number;
};

export class Faults {
  #faults: Fault[] = [];
  #allowed = new Map<Fault, { second: number; count: number }>();

  get all(): readonly Fault[] {
    return this.#faults;
  }

  add(fault: Fault): void {
    this.#faults.push({ ...fault });
  }

  clear(): void {
    this.#faults = [];
    this.#allowed.clear();
  }

  /** Returns the oldest fault that matches the request, and counts it as used. */
  take(method: string, path: string): Fault | undefined {
    if (path.startsWith('/control/')) return undefined; // otherwise a fault for all paths could not be removed
    const fault = this.#faults.find(
      (fault) =>
        (fault.method ?? method) === method && matches(fault.path, path) && !this.#isAllowed(fault),
    );
    if (fault?.times !== undefined && --fault.times <= 0)
      this.#faults = this.#faults.filter((other) => other !== fault);
    return fault;
  }

  #isAllowed(fault: Fault): boolean {
    if (fault.allowedPerSecond === undefined) return false;
    const second = Math.floor(Date.now() / 1000);
    const last = this.#allowed.get(fault);
    const count = last?.second === second ? last.count + 1 : 1;
    this.#allowed.set(fault, { second, count });
    return count <= fault.allowedPerSecond;
  }
}

const matches = (pattern: string, path: string): boolean =>
  new RegExp(`^${pattern.split('*').map(escape).join('.*')}$`).test(path);

const escape = (text: string): string => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
