import type { DecodedRequestTransaction } from '@/services/signer/decodeTransaction';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import type { Cost } from '@/services/transactions/review/cost';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';

/** Without a network nobody can look up what a token is called and where its decimals begin. */
export const noLabels = new Map<string, never>();

export interface RequestedItem {
  transaction: DecodedRequestTransaction;
  /** With all that its signer may regret. */
  summary: TransactionSummaryItem;
}

/**
 * What a request asks this phone to sign, read from the transactions themselves: what the request says of
 * them, its network included, is the other phone's word.
 */
export function readReview(request: RemoteSignerRequest): {
  items: RequestedItem[];
  /** Of each account that is asked to sign. */
  costs: Cost[];
  networks: string;
} {
  const encoded = request.txns.map(({ b }) => b);
  const transactions = RemoteSignerService.decodeRequestTransactions(request);
  // Each transaction as its own sender has to see it: all of them are this phone's to sign
  const senders = new Set(transactions.map(({ sender }) => sender));
  const reviews = new Map(
    [...senders].map((sender) => [sender, reviewTransactions(encoded, sender)]),
  );
  const items = transactions.map((transaction, i) => ({
    transaction,
    summary: reviews.get(transaction.sender)!.items[i]!,
  }));
  const networks = new Set(items.map(({ summary }) => summary.networkId ?? 'unknown'));
  const costs = [...reviews.values()].flatMap((review) => review.costs);
  return { items, costs, networks: [...networks].join(', ') };
}
