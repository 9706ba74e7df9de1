import type { Transaction } from 'algosdk';

import type { AccountRecord } from '@/services/model/types';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import type { Cost } from '@/services/transactions/review/cost';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';

/** Empty, because an offline phone can't look up the names and decimals of tokens. */
export const noLabels = new Map<string, never>();

export interface RequestedItem {
  transaction: Transaction;
  summary: TransactionSummaryItem;
}

/**
 * Describes what a request asks this phone to sign. Everything is read from the transactions themselves, because the
 * request's other fields, such as its network, can't be trusted.
 */
export function readReview(
  request: RemoteSignerRequest,
  accounts: readonly AccountRecord[],
): {
  items: RequestedItem[];
  /** One for each account that is asked to sign, and each network. */
  costs: (Cost & { sender: string })[];
  networks: string;
} {
  const encoded = request.txns.map(({ b }) => b);
  // This phone signs all transactions, so each one is reviewed from the point of view of its own sender
  const transactions = RemoteSignerService.decodeRequestTransactions(request);
  const senders = transactions.map(({ sender }) => sender.toString());
  const reviews = new Map(
    [...new Set(senders)].map((sender) => [
      sender,
      reviewTransactions(encoded, sender, { accounts }),
    ]),
  );
  const items = transactions.map((transaction, i) => ({
    transaction,
    summary: reviews.get(senders[i]!)!.items[i]!,
  }));
  const networks = new Set(items.map(({ summary }) => summary.networkId ?? 'unknown'));
  const costs = [...reviews].flatMap(([sender, review]) =>
    review.costs.map((cost) => ({ ...cost, sender })),
  );
  return { items, costs, networks: [...networks].join(', ') };
}
