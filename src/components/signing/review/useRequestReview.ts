import { base64ToBytes, decodeUnsignedTransaction } from 'algosdk';
import { useMemo } from 'react';

import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';
import { useAccounts } from '@/stores/walletStore';
import { useCompleteReview } from './useCompleteReview';

/** Reviews what the wallet builds for a request (see `previewRequest`) for its sender. */
export function useRequestReview(transactions: readonly string[]) {
  const accounts = useAccounts();
  const joined = transactions.join(' ');
  const { items, costs } = useMemo(() => {
    if (!joined) return { items: [], costs: [] };
    const entries = joined.split(' ');
    const sender = decodeUnsignedTransaction(base64ToBytes(entries[0]!)).sender.toString();
    return reviewTransactions(entries, sender, { accounts, isComplete: true });
  }, [joined, accounts]);
  return { costs, ...useCompleteReview(items) };
}
