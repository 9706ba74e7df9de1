import { useEffect, useState } from 'react';

import {
  type MovedTokens,
  readTokenLabels,
  type TokenLabels,
} from '@/services/transactions/review/tokenLabels';

const none: TokenLabels = new Map();

/** Nobody waits longer before the review is there. */
const PATIENCE = 3_000;

/**
 * Empty until they are read: amounts stand in base units meanwhile. They take more room, so a list of them is drawn only
 * once it `isSettled`.
 */
export function useTokenLabels(items: readonly MovedTokens[]) {
  const [labels, setLabels] = useState<TokenLabels>();
  const [isLate, setIsLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), PATIENCE);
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
