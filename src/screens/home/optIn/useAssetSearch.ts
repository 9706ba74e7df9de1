import { useRef, useState } from 'react';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { AssetRecord } from '@/services/network/types';
import { explainFailure } from '@/services/transactions/explainFailure';

const PAGE_SIZE = 20;

interface SearchState {
  assets: AssetRecord[];
  /** Missing on the last page. */
  nextToken?: string;
  error?: string;
  isSearching?: boolean;
  isLoadingMore?: boolean;
}

const initialState: SearchState = { assets: [] };

/**
 * Searches the assets of a network by id or name. The same id can exist on both networks, so only the response to the
 * last request is used.
 */
export function useAssetSearch(networkId: NetworkId) {
  const [query, setVisibleQuery] = useState('');
  const typed = useRef(''); // a ref: Enter may be pressed before the field has rendered again
  const [state, setState] = useState(initialState);
  const lastRequest = useRef({ query: '', number: 0 });

  function setQuery(next: string): void {
    typed.current = next;
    setVisibleQuery(next);
  }

  async function request(text: string, nextToken?: string): Promise<void> {
    const number = ++lastRequest.current.number;
    const response: SearchState = await NetworkService.getInstance(networkId)
      .searchAssets(text, PAGE_SIZE, nextToken)
      .catch((error) => ({
        assets: [],
        nextToken,
        error: `Error searching for assets: ${explainFailure(error)}`,
      }));
    if (lastRequest.current.number !== number) return;
    const isEmpty = !response.error && !nextToken && response.assets.length === 0;
    setState((previous) => ({
      ...response,
      assets: nextToken ? [...previous.assets, ...response.assets] : response.assets,
      error: isEmpty ? 'No assets found' : response.error,
    }));
  }

  async function search(): Promise<void> {
    const text = typed.current.trim();
    if (!text) {
      setState({ ...state, error: 'Please enter an Asset ID or name' });
      return;
    }
    setState({ assets: [], isSearching: true });
    lastRequest.current.query = text;
    await request(text);
  }

  async function loadMore(): Promise<void> {
    if (!state.nextToken || state.isLoadingMore) return;
    setState({ ...state, isLoadingMore: true });
    await request(lastRequest.current.query, state.nextToken);
  }

  /** Clears the results, and ignores the response to a pending request. */
  function clear(): void {
    lastRequest.current.number++;
    setState(initialState);
  }

  return { query, setQuery, ...state, search, loadMore, clear };
}
