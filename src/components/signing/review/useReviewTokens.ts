import { useEffect, useMemo, useState } from 'react';

import {
  areCallsChecked,
  type CallRisks,
  readCallRisks,
  withCallRisks,
} from '@/services/transactions/review/calledTokens';
import { readTokenLabels, type TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';

const noLabels: TokenLabels = new Map();
const noRisks: CallRisks = new Map();

/** After this time, the review is shown without the labels. */
const MAX_WAIT_MS = 3_000;

/**
 * Loads what the transactions themselves don't tell: the names and decimals of tokens, and whether a call that can't be
 * interpreted may take something that the account owns. That is added to the risks of the returned items. Until
 * `isSettled`, amounts are in base units, and risks may be missing.
 */
export function useReviewTokens(items: readonly TransactionSummaryItem[]) {
  const [labels, setLabels] = useState<TokenLabels>();
  const [callRisks, setCallRisks] = useState(noRisks);
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    let isCurrent = true;
    void readTokenLabels(items).then((read) => isCurrent && setLabels(read));
    // Kept if the items change in the meantime, as they may still contain the same calls
    void readCallRisks(items).then((read) =>
      setCallRisks((earlier) => new Map([...earlier, ...read])),
    );
    return () => {
      isCurrent = false;
    };
  }, [items]);
  return {
    items: useMemo(() => withCallRisks(items, callRisks), [items, callRisks]),
    labels: labels ?? noLabels,
    isSettled: (labels !== undefined || isLate) && areCallsChecked(items, callRisks),
  };
}
