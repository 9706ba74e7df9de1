import type { SignedTransaction, Transaction } from 'algosdk';
import { Refusal } from './errors.ts';
import { execution } from './execute.ts';
import type { Execution } from './execute.ts';
import { checkAuthority } from './signatures.ts';
import type { Effects } from './types.ts';

export interface Member {
  id: string;
  txn: Transaction;
  /** Absent when nobody needs to have signed */
  signed?: SignedTransaction;
}

/** Applies a group's transactions in order. `effects` gets one entry for each that was begun. */
export function runGroup(
  context: Omit<Execution, 'apply' | 'group'>,
  group: readonly Member[],
  effects: Effects[],
  check: (member: Member) => void = () => {},
): void {
  const run = execution({ ...context, group: group.map(({ txn }) => txn) });
  for (const member of group) {
    const { id, txn, signed } = member;
    const own: Effects = { logs: [], inner: [] };
    effects.push(own);
    try {
      check(member);
      if (signed) checkAuthority(signed, context.ledger.authAddress(txn.sender.toString()));
      run.apply(txn, own);
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      throw new Refusal(`transaction ${id}: ${error.message}`, { cause: error });
    }
  }
}
