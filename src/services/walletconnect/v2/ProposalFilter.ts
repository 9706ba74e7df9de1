/**
 * Accepts only one open proposal for each pairing. Otherwise a dApp could cover the screen with any number of
 * proposals, each with another name.
 */
export class ProposalFilter {
  /** By pairing: the id of the open proposal, or "blocked" if no more are accepted. */
  private readonly openProposals = new Map<string, number | 'blocked'>();

  /** False if the pairing is blocked or has another open proposal. */
  accepts(pairing: string, proposal: number): boolean {
    const open = this.openProposals.get(pairing) ?? proposal;
    if (open !== proposal) return false;
    this.openProposals.set(pairing, proposal);
    return true;
  }

  /** Allows the next proposal, after the last one was approved or the user has opened the pairing's link again. */
  reset(pairing: string): void {
    this.openProposals.delete(pairing);
  }

  block(pairing: string): void {
    this.openProposals.set(pairing, 'blocked');
  }
}
