import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { NameSearchResult } from '@/services/network/types';
import { isValidAddress } from '@/utils/codecs/address';
import { looksLikeName, nameQuery, suggestNames } from './recipient';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import type { Recipient } from './useRecipient';

const none: NameSearchResult[] = [];

/**
 * Names that go on as the typed text begins, until the text is a recipient of its own. One that may be a whole name is
 * looked up first: what stands beneath must not move to and fro.
 */
export function useNameSuggestions(typed: Recipient | undefined, networkId: NetworkId) {
  const { text = '', address, name, error } = typed ?? {};
  const isSettled =
    isValidAddress(text) ||
    (address !== undefined && (!name || name.toLowerCase() === text.toLowerCase()));
  const isCompleteName = looksLikeName(text) && error === undefined;
  const canSuggest = getNetworkConfig(networkId).features.ilumo && !isSettled && !isCompleteName;
  const query = canSuggest ? nameQuery(text) : undefined;
  const search = useDebouncedQuery(query, () => suggestNames(query!), 350);
  return { names: search.data ?? none, isSearching: search.isLoading };
}
