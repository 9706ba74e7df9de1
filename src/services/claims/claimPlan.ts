import { MIN_FEE } from '@/services/network/networks';
import { Arc200TransactionService as Arc200 } from '@/services/transactions/create/Arc200TransactionService';
import { MAX_GROUP_SIZE } from '@/services/transactions/create/building';
import { selectClaimsWithMbrPayment } from '@/services/transactions/create/claimGroup';
import { readHeldTokens } from '@/services/transactions/create/heldTokens';
import { CLAIM_NETWORK, type ClaimableItem } from './claimableItem';

interface ClaimPlan {
  /** How many of the claims fit into one group. */
  count: number;
  /** The cost of these in base units. */
  fee: bigint;
}

/** Without a recipient, `fee` is the highest possible cost. If the network can't be reached, it is the lowest. */
export async function planClaims(
  all: readonly ClaimableItem[],
  to: string | undefined,
): Promise<ClaimPlan> {
  const held = to ? await readHeldTokens(to) : undefined;
  const count = countFitting(all, held);
  const payments = held ? countMbrPayments(all.slice(0, count), held) : count;
  try {
    const { total } = await Arc200.estimateClaimCost(count, payments, CLAIM_NETWORK);
    return { count, fee: total };
  } catch (error) {
    console.error('Failed to estimate fee:', error);
    return { count, fee: MIN_FEE * BigInt(count) };
  }
}

/** How many claims fit into one group, with the payments of the contracts' minimum balance for a new holder. */
export function countFitting(
  all: readonly ClaimableItem[],
  held: ReadonlySet<number> = new Set(),
): number {
  let count = Math.min(all.length, MAX_GROUP_SIZE);
  while (count + countMbrPayments(all.slice(0, count), held) > MAX_GROUP_SIZE) count--;
  return count;
}

const countMbrPayments = (items: readonly ClaimableItem[], held: ReadonlySet<number>) =>
  selectClaimsWithMbrPayment(items, held).length;
