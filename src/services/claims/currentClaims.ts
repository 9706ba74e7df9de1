import { NetworkService } from '@/services/network/NetworkService';
import { Arc200TransactionService as Arc200 } from '@/services/transactions/create/Arc200TransactionService';
import { CLAIM_NETWORK, type ClaimableItem } from './claimableItem';

/**
 * Updates the claims with the current values from the token contracts, as the indexer that lists them may be behind.
 * Keeps the old values if a contract can't be read, and leaves out what can no longer be claimed.
 */
export async function readCurrentClaims(items: readonly ClaimableItem[]): Promise<ClaimableItem[]> {
  const network = NetworkService.getInstance(CLAIM_NETWORK).pinned();
  const current = await Promise.all(
    items.map(async (item) => {
      const { contractId, owner, approval } = item;
      const [allowed, held] = await Promise.all([
        Arc200.allowanceOf(owner, approval.spender, contractId, network),
        Arc200.balanceOf(owner, contractId, network),
      ]);
      const amount = allowed ?? item.amount;
      const ownerBalance = held ?? item.ownerBalance;
      if (amount === 0n || ownerBalance < amount) return [];
      return amount === item.amount ? item : { ...item, amount, ownerBalance };
    }),
  );
  return current.flat();
}
