import { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { Arc200TransactionService as Arc200 } from '@/services/transactions/create/Arc200TransactionService';
import type { ClaimableItem } from './claimableItem';

/**
 * The claims as the tokens' contracts have them by now: the index that lists them lags behind. What can't be asked
 * stays as it is, and what can't be claimed any more is missing.
 */
export async function readCurrentClaims(items: readonly ClaimableItem[]): Promise<ClaimableItem[]> {
  const network = NetworkService.getInstance(NetworkId.ZUN_MAINNET).pinned();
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
