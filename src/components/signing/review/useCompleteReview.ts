import { useMemo } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import {
  listLookups,
  type LookedUpRisks,
  lookUpRisks,
  withLookedUpRisks,
} from '@/services/transactions/review/lookedUpRisks';
import {
  findMovedTokens,
  readTokenLabels,
  type TokenLabels,
} from '@/services/transactions/review/tokenLabels';
import type { TransactionSummaryItem } from '@/services/transactions/review/types';

const noLabels: TokenLabels = new Map();
const noRisks: LookedUpRisks = new Map();

/**
 * Completes a review by what the transactions themselves don't tell: the names and decimals of tokens, and further risks
 * (`lookUpRisks`), which are added to the returned items. Until `isSettled`, amounts are in base units, and risks may be
 * missing. From then on both stay as they are, so that nothing changes under the finger that signs.
 */
export function useCompleteReview(items: readonly TransactionSummaryItem[]) {
  const tokens = useMemo(
    () => Array.from(findMovedTokens(items), ([key, { from }]) => `${key} ${from}`).join(),
    [items],
  );
  const { data: labels } = useDebouncedQuery(tokens || undefined, () => readTokenLabels(items));
  const lookups = useMemo(() => listLookups(items), [items]);
  const { data: risks } = useDebouncedQuery(lookups || undefined, () => lookUpRisks(items));
  const hasAllRisks = !lookups || risks !== undefined;
  return {
    items: useMemo(() => withLookedUpRisks(items, risks ?? noRisks), [items, risks]),
    labels: labels ?? noLabels,
    hasAllRisks,
    isSettled: hasAllRisks && (!tokens || labels !== undefined),
  };
}
