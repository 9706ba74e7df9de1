import type { ClaimableItem } from '@/services/claims/claimableItem';
import { NetworkId } from '@/services/network/networks';
import { Arc200TransactionService as Arc200 } from '@/services/transactions/create/Arc200TransactionService';

const LEAST_FEE = 1000n;

/** Without a recipient, the most that it can be; without an answer of the network, the least. */
export async function estimateFee(
  items: readonly ClaimableItem[],
  to: string | undefined,
): Promise<{ total: bigint }> {
  try {
    let payments = to ? 0 : items.length;
    if (to)
      for (const contractId of new Set(items.map((item) => item.contractId)))
        if (!(await Arc200.checkRecipientBalance(to, contractId))) payments++;
    return await Arc200.estimateClaimCost(items.length, payments, NetworkId.ZUN_MAINNET);
  } catch (error) {
    console.error('Failed to estimate fee:', error);
    return { total: LEAST_FEE * BigInt(items.length) };
  }
}
