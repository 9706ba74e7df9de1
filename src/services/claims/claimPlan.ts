import { NetworkId } from '@/services/network/networks';
import { Arc200TransactionService as Arc200 } from '@/services/transactions/create/Arc200TransactionService';
import { readHeldTokens } from '@/services/transactions/create/heldTokens';
import { MAX_GROUP_SIZE } from '@/services/transactions/review/batchRisks';
import type { ClaimableItem } from './claimableItem';

const LEAST_FEE = 1000n;

interface ClaimPlan {
  /** How many of the claims go together. */
  count: number;
  /** Base units that these cost. */
  fee: bigint;
}

/** Without a recipient the fee is the most that it can be; without an answer of the network, the least. */
export async function planClaims(
  all: readonly ClaimableItem[],
  to: string | undefined,
): Promise<ClaimPlan> {
  const held = to ? await readHeldTokens(to) : undefined;
  const count = countFitting(all, held);
  const payments = held ? countNewPlaces(all.slice(0, count), held) : count;
  try {
    const { total } = await Arc200.estimateClaimCost(count, payments, NetworkId.ZUN_MAINNET);
    return { count, fee: total };
  } catch (error) {
    console.error('Failed to estimate fee:', error);
    return { count, fee: LEAST_FEE * BigInt(count) };
  }
}

/** How many fit into one group: a new holder pays for a place in each contract, which takes room too. */
export function countFitting(
  all: readonly ClaimableItem[],
  held: ReadonlySet<number> = new Set(),
): number {
  let count = Math.min(all.length, MAX_GROUP_SIZE);
  while (count + countNewPlaces(all.slice(0, count), held) > MAX_GROUP_SIZE) count--;
  return count;
}

const countNewPlaces = (items: readonly ClaimableItem[], held: ReadonlySet<number>) =>
  new Set(items.map(({ contractId }) => contractId).filter((id) => !held.has(id))).size;
