import type { SignedTransaction, Transaction } from 'algosdk';
import { Refusal } from './errors.ts';
import type { Member } from './runGroup.ts';

interface PoolEntry {
  member: Member;
  /** Empty while the transaction can still be confirmed */
  error: string;
}

const leaseOf = ({ sender, lease }: Transaction): string | undefined =>
  lease && `(${sender}, ${Buffer.from(lease).toString('base64')})`;

/** A node's pool of unconfirmed transactions, and the active leases. */
export class Pool {
  groups: (readonly Member[])[] = [];
  readonly #rejected = new Map<string, PoolEntry>();
  /** The last round in which each lease is valid */
  readonly #leases = new Map<string, bigint>();

  find(id: string): PoolEntry | undefined {
    const member = this.groups.flat().find((member) => member.id === id);
    return member ? { member, error: '' } : this.#rejected.get(id);
  }

  ofSender(address: string): SignedTransaction[] {
    const signed = this.groups.flat().flatMap((member) => member.signed ?? []);
    return signed.filter(({ txn }) => txn.sender.toString() === address);
  }

  /** Refuses duplicate transactions, and those whose lease is already in use. */
  checkNew(group: readonly Member[], round: number, isConfirmed: (id: string) => boolean): void {
    const others = this.groups.flat();
    for (const member of group) {
      const { id } = member;
      const isPending = others.some((other) => other.id === id);
      // Like a node, check the lease first: a confirmed transaction that is sent again gets a lease error
      if (!isPending) this.checkLease(member, round, others);
      if (isPending || isConfirmed(id)) throw new Refusal(`transaction already in ledger: ${id}`);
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

  recordLease({ txn }: Member): void {
    const lease = leaseOf(txn);
    if (lease) this.#leases.set(lease, txn.lastValid);
  }

  reject(group: readonly Member[], error: string): void {
    this.groups = this.groups.filter((other) => other !== group);
    for (const member of group) this.#rejected.set(member.id, { member, error });
  }

  /** Rejects transactions that can't be confirmed any more. */
  expire(nextRound: number): void {
    for (const group of this.groups)
      if (group.some(({ txn }) => txn.lastValid < nextRound))
        this.reject(group, `txn dead: round ${nextRound} outside of its validity`);
  }
}
