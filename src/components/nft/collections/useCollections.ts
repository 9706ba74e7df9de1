import { useEffect, useState } from 'react';

import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';
import { useLastRows } from '@/components/hooks/useLastRows';
import { usePages } from '@/components/nft/usePages';

const PAGE_SIZE = 20;
const DEBOUNCE_MS = 300;

/** Hides collections that are empty or have no name. */
const isShown = ({ totalSupply, name }: NFTCollection): boolean =>
  totalSupply > 0 && typeof name === 'string';

/** All collections, or those whose names contain the search text. */
export function useCollections() {
  const [typed, setTyped] = useState('');
  const [name, setName] = useState('');

  useEffect(() => {
    const timer = setTimeout(() => setName(typed), DEBOUNCE_MS);
    return () => clearTimeout(timer);
  }, [typed]);

  const pages = usePages({
    key: name,
    async read(nextToken) {
      const query = { name, blacklisted: false, limit: PAGE_SIZE, nextToken };
      const page = await NFTService.fetchCollections(query);
      return { items: page.collections.filter(isShown), nextToken: page.nextToken };
    },
    idOf: ({ contractId }) => contractId,
  });
  // Until the timer has fired, the pages are those of the text before
  const found = typed === name ? pages.items : undefined;
  return { ...pages, items: useLastRows(found, !pages.hasFailed), typed, setTyped };
}
