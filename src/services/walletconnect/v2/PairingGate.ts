/**
 * Lets each pairing ask one thing at a time. A dApp could otherwise lay one proposal over the other, each under
 * another name, until its user can do nothing else.
 */
export class PairingGate {
  /** The proposal that each pairing has before the user; nothing more comes from one that was closed. */
  private readonly asked = new Map<string, number | 'closed'>();

  /** Gives way to a proposal, unless another of its pairing waits for its answer. */
  admits(pairing: string, proposal: number): boolean {
    const before = this.asked.get(pairing) ?? proposal;
    if (before !== proposal) return false;
    this.asked.set(pairing, proposal);
    return true;
  }

  /** Also when somebody opens its link again. */
  open(pairing: string): void {
    this.asked.delete(pairing);
  }

  close(pairing: string): void {
    this.asked.set(pairing, 'closed');
  }
}
