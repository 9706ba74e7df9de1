import { LARGEST_GROUP } from '@/services/transactions/review/batchRisks';
import type { ClaimableItem } from './claimableItem';

/** As many as one group takes, whoever the tokens are for: a new holder pays for a place in each contract. */
export function firstToFit(items: readonly ClaimableItem[]): ClaimableItem[] {
  const contracts = new Set<number>();
  const end = items.findIndex(({ contractId }, i) => {
    contracts.add(contractId);
    return i + 1 + contracts.size > LARGEST_GROUP;
  });
  return items.slice(0, end < 0 ? items.length : end);
}
