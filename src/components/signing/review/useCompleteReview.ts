import { useEffect, useMemo, useState } from 'react';

import {
  isLookedUp,
  type LookedUpRisks,
  lookUpRisks,
  withLookedUpRisks,
} from '@/services/transactions/review/lookedUpRisks';
import { readTokenLabels, type TokenLabels } from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';

const noLabels: TokenLabels = new Map();
const noRisks: LookedUpRisks = new Map();

/** After this time, the review is shown without the labels. */
const MAX_WAIT_MS = 3_000;

/**
 * Completes a review by what the transactions themselves don't tell: the names and decimals of tokens, and further risks
 * (`lookUpRisks`), which are added to the returned items. Until `isSettled`, amounts are in base units, and risks may be
 * missing.
 */
export function useCompleteReview(items: readonly TransactionSummaryItem[]) {
  const [labels, setLabels] = useState<TokenLabels>();
  const [risks, setRisks] = useState(noRisks);
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    let isCurrent = true;
    void readTokenLabels(items).then((read) => isCurrent && setLabels(read));
    // Kept if the items change in the meantime, as they may still contain the same transactions
    void lookUpRisks(items).then((read) => setRisks((earlier) => new Map([...earlier, ...read])));
    return () => {
      isCurrent = false;
    };
  }, [items]);
  return {
    items: useMemo(() => withLookedUpRisks(items, risks), [items, risks]),
    labels: labels ?? noLabels,
    isSettled: (labels !== undefined || isLate) && isLookedUp(items, risks),
  };
}
