import { useRef, useState } from 'react';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { AssetRecord } from '@/services/network/types';
import { explainFailure } from '@/services/transactions/send/explainFailure';

const PAGE = 20;

interface Found {
  assets: AssetRecord[];
  /** Present while there are more. */
  nextToken?: string;
  error?: string;
  isSearching?: boolean;
  isLoadingMore?: boolean;
}

const nothing: Found = { assets: [] };

/**
 * Finds assets of one network by id or name. Ids repeat across networks, so an answer counts only while it
 * belongs to the last question.
 */
export function useAssetSearch(networkId: NetworkId) {
  const [query, showQuery] = useState('');
  const typed = useRef(''); // Enter can follow the last letter before the field is drawn again
  const [found, setFound] = useState(nothing);
  const asked = useRef({ query: '', number: 0 });

  function setQuery(text: string): void {
    typed.current = text;
    showQuery(text);
  }

  async function ask(question: string, nextToken?: string): Promise<void> {
    const number = ++asked.current.number;
    const answer: Found = await NetworkService.getInstance(networkId)
      .searchAssets(question, PAGE, nextToken)
      .catch((error) => ({
        assets: [],
        nextToken,
        error: `Error searching for assets: ${explainFailure(error)}`,
      }));
    if (asked.current.number !== number) return;
    const isEmpty = !answer.error && !nextToken && answer.assets.length === 0;
    setFound((earlier) => ({
      ...answer,
      assets: nextToken ? [...earlier.assets, ...answer.assets] : answer.assets,
      error: isEmpty ? 'No assets found' : answer.error,
    }));
  }

  async function search(): Promise<void> {
    const question = typed.current.trim();
    if (!question) {
      setFound({ ...found, error: 'Please enter an Asset ID or name' });
      return;
    }
    setFound({ assets: [], isSearching: true });
    asked.current.query = question;
    await ask(question);
  }

  async function loadMore(): Promise<void> {
    if (!found.nextToken || found.isLoadingMore) return;
    setFound({ ...found, isLoadingMore: true });
    await ask(asked.current.query, found.nextToken);
  }

  /** Also whatever is still on its way. */
  function forget(): void {
    asked.current.number++;
    setFound(nothing);
  }

  return { query, setQuery, ...found, search, loadMore, forget };
}
