import { useEffect, useMemo, useState } from 'react';

import {
  type CalledTokens,
  readCalledTokens,
  withCalledTokens,
} from '@/services/transactions/review/calledTokens';
import { readTokenLabels, type TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';

const none: TokenLabels = new Map();

/** After this time, the review is shown without the labels. */
const MAX_WAIT_MS = 3_000;

/**
 * Loads what the transactions themselves don't tell: the names and decimals of tokens, and whether a call that can't be
 * interpreted may take something that the account owns. That is added to the risks of the returned items. Until
 * `isSettled`, amounts are in base units, and risks may be missing.
 */
export function useReviewTokens(items: readonly TransactionSummaryItem[]) {
  const [labels, setLabels] = useState<TokenLabels>();
  const [calledTokens, setCalledTokens] = useState<CalledTokens>();
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    let isCurrent = true;
    void readTokenLabels(items).then((read) => isCurrent && setLabels(read));
    void readCalledTokens(items).then((read) => isCurrent && setCalledTokens(read));
    return () => {
      isCurrent = false;
    };
  }, [items]);
  return {
    items: useMemo(() => withCalledTokens(items, calledTokens ?? new Map()), [items, calledTokens]),
    labels: labels ?? none,
    isSettled: (labels !== undefined || isLate) && calledTokens !== undefined,
  };
}
