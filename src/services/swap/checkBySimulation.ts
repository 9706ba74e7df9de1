import {
  ABIType,
  assignGroupID,
  base64ToBytes,
  bytesToHex,
  decodeSignedTransaction,
  type Transaction,
} from 'algosdk';

import { ungrouped } from '@/services/transactions/review/batchRisks';
import { decodeEntry } from '@/services/transactions/review/reviewTransactions';
import { tokenCallOf } from '@/services/transactions/review/tokenCalls';
import type { Guard } from './guards';
import type { Simulate } from './simulation';
import { EqualSwapError, type SwapQuote } from './types';

export const NOT_ENFORCEABLE =
  'the network could not hold it to its promise. Try a smaller amount, which may take a simpler route, or another token';

interface SwapToCheck {
  /** The provider's group in Base64. */
  original: readonly string[];
  /** The same group with the guards at its end. */
  guarded: readonly string[];
  guards: readonly Guard[];
  address: string;
  simulate: Simulate;
}

/**
 * Simulates the group with its guards, and returns the reason if it must not be signed. Rejects if the account lacks the
 * coins for the guards, or has just made an equal swap.
 */
export async function checkBySimulation(swap: SwapToCheck): Promise<string | undefined> {
  const { original, guarded, guards, address, simulate } = swap;
  const simulation = await simulate(guarded.map(toMember));
  const { results, failure, failedAt = 0, lacksCoins, hasEqualSwap } = simulation;
  if (failure && hasEqualSwap) throw new EqualSwapError(failure.message);
  const guard = guards[failedAt - original.length];
  if (failure && guard) {
    if (lacksCoins && !guard.transaction.payment) throw failure;
    return guard.objection;
  }
  // Some contracts refuse a group that contains additional transactions
  if (failure) return NOT_ENFORCEABLE;
  const group = guarded.map((entry) => decodeEntry(entry).txn!);
  for (const [i, { impossible }] of guards.entries()) {
    if (!impossible) continue;
    const guardIndex = original.length + i;
    const changed = group.map((txn, at) => ungrouped(at === guardIndex ? impossible : txn));
    if ((await simulate(assignGroupID(changed))).failedAt !== guardIndex) return NOT_ENFORCEABLE;
  }
  const givesAllowance = (txn: Transaction, i: number) =>
    txn.sender.toString() === address &&
    !tokenCallOf(txn) &&
    hasApproval(results[i]?.logs, address);
  return group.some(givesAllowance) ? 'it would let somebody take tokens of yours' : undefined;
}

/** Simulates the provider's group without guards. Returns the reason if it fails, and undefined if it succeeds. */
export async function findOwnFailure(
  { unsignedTransactions: original }: SwapQuote,
  { address, simulate, guardFee }: { address: string; simulate: Simulate; guardFee: bigint },
): Promise<Error | undefined> {
  const { failure, lacksCoins } = await simulate(original.map(toMember));
  if (!lacksCoins) return failure;
  // The node ignores what later transactions need. With all fees at the start, it says how much is missing in total.
  const group = original.map((entry) => ungrouped(decodeEntry(entry).txn!));
  const own = group.filter(({ sender }) => sender.toString() === address);
  const totalFee = own.reduce((sum, { fee }) => sum + fee, guardFee);
  for (const [i, txn] of own.entries()) txn.fee = i === 0 ? totalFee : 0n;
  const withFeesFirst = await simulate(assignGroupID(group));
  return withFeesFirst.lacksCoins ? withFeesFirst.failure : failure;
}

function toMember(entry: string) {
  const { txn, isSigned } = decodeEntry(entry);
  return isSigned ? decodeSignedTransaction(base64ToBytes(entry)) : txn!;
}

/**
 * The event arc200_Approval(address,address,uint256). Tokens log it for each allowance, also for non-standard methods.
 */
const APPROVAL = '1969f865';
const approval = ABIType.from('(address,address,uint256)');

const hasApproval = (logs: readonly Uint8Array[] = [], address: string) =>
  logs
    .filter((log) => bytesToHex(log.slice(0, 4)) === APPROVAL)
    .map((log) => approval.decode(log.slice(4)) as [string, string, bigint])
    .some(([owner, , amount]) => owner === address && amount > 0n);
