import type { SignedTransaction, Transaction } from 'algosdk';
import { Refusal } from './errors.ts';
import { execution } from './execute.ts';
import type { Execution } from './execute.ts';
import { checkAuthority } from './signatures.ts';
import type { Effects } from './types.ts';

export interface Member {
  id: string;
  txn: Transaction;
  /** Undefined when no signature is required */
  signed?: SignedTransaction;
}

/**
 * Applies a group's transactions in order, and adds the effects of each to `effects`, including the one that failed.
 */
export function runGroup(
  context: Omit<Execution, 'apply' | 'group'>,
  group: readonly Member[],
  effects: Effects[],
  check: (member: Member) => void = () => {},
): void {
  const run = execution({ ...context, group: group.map(({ txn }) => txn) });
  for (const member of group) {
    const { id, txn, signed } = member;
    const ownEffects: Effects = { logs: [], inner: [] };
    effects.push(ownEffects);
    try {
      check(member);
      if (signed) checkAuthority(signed, context.ledger.authAddress(txn.sender.toString()));
      run.apply(txn, ownEffects);
      // Like on a real node, inner transactions may leave an account below its minimum until the call ends
      context.ledger.checkMinBalances();
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      throw new Refusal(`transaction ${id}: ${error.message}`, { cause: error });
    }
  }
}
