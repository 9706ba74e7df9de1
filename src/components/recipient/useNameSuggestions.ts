import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { NamedPerson } from '@/services/friends/people';
import { isValidAddress } from '@/utils/codecs/address';
import { looksLikeName, nameQuery, suggestNames } from './recipient';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useLastRows } from '@/components/hooks/useLastRows';
import type { Recipient } from './useRecipient';

const none: NamedPerson[] = [];

/**
 * Suggests names that begin with the typed text, until a recipient is found. If the text may already be a complete name,
 * its lookup must finish first, so that suggestions don't appear and disappear again.
 */
export function useNameSuggestions(typed: Recipient | undefined, networkId: NetworkId) {
  const { text = '', address, name, error } = typed ?? {};
  const isSettled =
    isValidAddress(text) ||
    (address !== undefined && (!name || name.toLowerCase() === text.toLowerCase()));
  const isCompleteName = looksLikeName(text) && error === undefined;
  const canSuggest = getNetworkConfig(networkId).features.ilumo && !isSettled;
  const query = canSuggest ? nameQuery(text) : undefined;
  const search = useDebouncedQuery(
    isCompleteName ? undefined : query,
    () => suggestNames(query!),
    350,
  );
  const names = useLastRows(search.data, query !== undefined) ?? none;
  return { names, isSearching: search.isLoading };
}
