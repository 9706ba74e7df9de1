import { base64ToBytes, decodeUnsignedTransaction } from 'algosdk';
import { useMemo } from 'react';

import { useReviewTokens } from '@/components/signing/review/useReviewTokens';
import { reviewTransactions } from '@/services/transactions/review/reviewTransactions';

/** Reviews the transaction of a link, which is in Base64, for its sender. */
export function useLinkReview(transaction?: string) {
  const { items, costs } = useMemo(() => {
    if (!transaction) return { items: [], costs: [] };
    const sender = decodeUnsignedTransaction(base64ToBytes(transaction)).sender.toString();
    return reviewTransactions([transaction], sender, { isComplete: true });
  }, [transaction]);
  return { costs, ...useReviewTokens(items) };
}
