import { useEffect, useState } from 'react';

import {
  type MovedTokens,
  readTokenLabels,
  type TokenLabels,
} from '@/services/transactions/review/tokenLabels';

const none: TokenLabels = new Map();

/** Empty until they are read: amounts stand in base units meanwhile. */
export function useTokenLabels(items: readonly MovedTokens[]): TokenLabels {
  const [labels, setLabels] = useState(none);
  useEffect(() => {
    let isCurrent = true;
    void readTokenLabels(items).then((read) => isCurrent && setLabels(read));
    return () => {
      isCurrent = false;
    };
  }, [items]);
  return labels;
}
