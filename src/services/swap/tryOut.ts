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

export const UNBOUND =
  'the network could not hold it to its promise. Try a smaller amount, which may take a simpler route, or another token';

interface Attempt {
  /** The provider's own group, base64. */
  offered: readonly string[];
  /** The same with the guards at its end. */
  guarded: readonly string[];
  guards: readonly Guard[];
  address: string;
  simulate: Simulate;
}

/** Why a guarded group should not be signed, by what happens when it is tried. Fails when the swap itself would. */
export async function tryOut(attempt: Attempt): Promise<string | undefined> {
  const { offered, guarded, guards, address, simulate } = attempt;
  const tried = await simulate(guarded.map(toMember));
  const { results, failure, failedAt = 0, isPoor, isSecond } = tried;
  if (failure && isSecond) throw failure;
  const guard = guards[failedAt - offered.length];
  if (failure && guard) {
    if (isPoor && !guard.transaction.payment) throw failure;
    return guard.objection;
  }
  if (failure) {
    // Some contracts want to be alone with the transactions that they know
    const alone = await simulate(offered.map(toMember));
    if (alone.failure) throw alone.failure;
    return UNBOUND;
  }
  const group = guarded.map((entry) => decodeEntry(entry).txn!);
  for (const [i, { impossible }] of guards.entries()) {
    if (!impossible) continue;
    const place = offered.length + i;
    const other = group.map((txn, at) => ungrouped(at === place ? impossible : txn));
    if ((await simulate(assignGroupID(other))).failedAt !== place) return UNBOUND;
  }
  const isAllowing = (txn: Transaction, i: number) =>
    txn.sender.toString() === address && !tokenCallOf(txn) && allows(results[i]?.logs, address);
  return group.some(isAllowing) ? 'it would let somebody take tokens of yours' : undefined;
}

function toMember(entry: string) {
  const { txn, isSigned } = decodeEntry(entry);
  return isSigned ? decodeSignedTransaction(base64ToBytes(entry)) : txn!;
}

/** arc200_Approval(address,address,uint256): tokens tell of each allowance, also of one by a method of their own. */
const APPROVAL = '1969f865';
const approval = ABIType.from('(address,address,uint256)');

const allows = (logs: readonly Uint8Array[] = [], address: string) =>
  logs
    .filter((log) => bytesToHex(log.slice(0, 4)) === APPROVAL)
    .map((log) => approval.decode(log.slice(4)) as [string, string, bigint])
    .some(([owner, , amount]) => owner === address && amount > 0n);
