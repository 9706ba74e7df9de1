import type { SignedTransaction, Transaction } from 'algosdk';
import { Refusal } from './errors.ts';
import type { Member } from './runGroup.ts';

interface Waiting {
  member: Member;
  /** Empty while it may still be confirmed */
  error: string;
}

const leaseOf = ({ sender, lease }: Transaction): string | undefined =>
  lease && `(${sender}, ${Buffer.from(lease).toString('base64')})`;

/** What a node has taken and no round holds yet, and which leases are in force. */
export class Pool {
  groups: (readonly Member[])[] = [];
  /** What the node threw out again, and why */
  readonly #refused = new Map<string, Waiting>();
  /** The last round in which each confirmed lease holds */
  readonly #leases = new Map<string, bigint>();

  find(id: string): Waiting | undefined {
    const member = this.groups.flat().find((member) => member.id === id);
    return member ? { member, error: '' } : this.#refused.get(id);
  }

  /** What waits for a round and was sent by the account. */
  ofSender(address: string): SignedTransaction[] {
    const signed = this.groups.flat().flatMap((member) => member.signed ?? []);
    return signed.filter(({ txn }) => txn.sender.toString() === address);
  }

  /** No transaction happens twice, nor two of one lease while the first could still happen. */
  checkNew(group: readonly Member[], round: number, isConfirmed: (id: string) => boolean): void {
    const others = this.groups.flat();
    for (const member of group) {
      const { id } = member;
      const isWaiting = others.some((other) => other.id === id);
      // Nodes look at the lease first, so one that is confirmed stands in its own way
      if (!isWaiting) this.checkLease(member, round, others);
      if (isWaiting || isConfirmed(id)) throw new Refusal(`transaction already in ledger: ${id}`);
      others.push(member);
    }
  }

  checkLease({ id, txn }: Member, round: number, others: readonly Member[] = []): void {
    const lease = leaseOf(txn);
    if (!lease) return;
    const isHeld = (this.#leases.get(lease) ?? 0n) >= BigInt(round);
    if (isHeld || others.some((other) => leaseOf(other.txn) === lease))
      throw new Refusal(`transaction ${id} using an overlapping lease ${lease}`);
  }

  confirmed({ txn }: Member): void {
    const lease = leaseOf(txn);
    if (lease) this.#leases.set(lease, txn.lastValid);
  }

  throwOut(group: readonly Member[], error: string): void {
    this.groups = this.groups.filter((other) => other !== group);
    for (const member of group) this.#refused.set(member.id, { member, error });
  }

  /** Drops what can't be confirmed any more. `next` is the round to come. */
  expire(next: number): void {
    for (const group of this.groups)
      if (group.some(({ txn }) => txn.lastValid < next))
        this.throwOut(group, `txn dead: round ${next} outside of its validity`);
  }
}
