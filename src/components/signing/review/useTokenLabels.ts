import { useEffect, useState } from 'react';

import {
  type MovedTokens,
  readTokenLabels,
  type TokenLabels,
} from '@/services/transactions/review/tokenLabels';

const none: TokenLabels = new Map();

/** After this time, the review is shown without the labels. */
const MAX_WAIT_MS = 3_000;

/**
 * Loads the names and decimals of tokens. Until then the map is empty, and amounts are in base units. These take more
 * space, so lists of amounts wait for `isSettled`.
 */
export function useTokenLabels(items: readonly MovedTokens[]) {
  const [labels, setLabels] = useState<TokenLabels>();
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), MAX_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);
  useEffect(() => {
    let isCurrent = true;
    void readTokenLabels(items).then((read) => isCurrent && setLabels(read));
    return () => {
      isCurrent = false;
    };
  }, [items]);
  return { labels: labels ?? none, isSettled: labels !== undefined || isLate };
}
