import { useEffect, useState } from 'react';

import { NFTService } from '@/services/nft/NFTService';
import type { NFTCollection } from '@/services/nft/types';
import { usePages } from '@/components/nft/usePages';

const PAGE = 20;
const TYPING_PAUSE = 300;

/** Empty ones and those without a name are not worth a look. */
const isShown = ({ totalSupply, name }: NFTCollection): boolean =>
  totalSupply > 0 && typeof name === 'string';

/** All collections, or those whose names hold what is typed. */
export function useCollections() {
  const [typed, setTyped] = useState('');
  const [name, setName] = useState('');

  useEffect(() => {
    const timer = setTimeout(() => setName(typed), TYPING_PAUSE);
    return () => clearTimeout(timer);
  }, [typed]);

  const pages = usePages({
    key: name,
    async read(nextToken) {
      const query = { name, blacklisted: false, limit: PAGE, nextToken };
      const page = await NFTService.fetchCollections(query);
      return { items: page.collections.filter(isShown), nextToken: page.nextToken };
    },
    idOf: ({ contractId }) => contractId,
  });
  return { ...pages, typed, setTyped };
}
