import { getApplicationAddress } from 'algosdk';

import type { Approval } from '@/services/swap/approvals';
import { readTransfers } from './reports';
import { calledIn, movesIn, type Result, withInner } from './results';

/**
 * The tokens of which others may take more than came in on the way, so that what the account had before goes too.
 * Nothing but their own will makes them give it back, as they do in a trial.
 */
export function findLoans(
  /** Of each member of the group. */
  approvals: readonly (readonly Approval[])[],
  results: readonly Result[],
  address: string,
): Set<number> {
  const lent = new Map<number, bigint>();
  const loans = new Set<number>();
  for (const [place, given] of approvals.entries())
    for (const { contractId, amount } of given) {
      const all = (lent.get(contractId) ?? 0n) + amount;
      lent.set(contractId, all);
      const earlier = results.slice(0, place).flatMap(withInner);
      if (all > unitsReceived(earlier, contractId, address)) loans.add(contractId);
    }
  return loans;
}

/** By the contract's own word or, as some make tokens silently, by what the account paid it for them. */
function unitsReceived(results: readonly Result[], contractId: number, address: string): bigint {
  const sum = (moves: readonly { units: bigint }[]) =>
    moves.reduce((all, { units }) => all + units, 0n);
  const calls = results.filter((result) => calledIn(result) === contractId);
  const reported = sum(readTransfers(calls).filter(({ to }) => to === address));
  const contract = getApplicationAddress(contractId).toString();
  const moves = results.flatMap(movesIn);
  const paid = sum(moves.filter(({ from, to }) => from === address && to === contract));
  return reported > paid ? reported : paid;
}
