import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useLastRows } from '@/components/hooks/useLastRows';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { reportNameFailure } from '@/services/network/names/ilumoApi';
import type { Person } from '@/services/friends/people';
import { isValidAddress } from '@/utils/codecs/address';
import { isRequestFailure } from '@/utils/errors/RequestFailure';
import { readEntered } from '@/utils/readEntered';

const TYPING_DELAY = 400;

/** For searches that only find people by name. */
export const isNoAddress = (query: string) => !isValidAddress(query);

/** Searches for people while the user types. `canFind` tells whether a search for the text can find anything. */
export function usePeopleSearch(
  find: (query: string) => Promise<Person[]>,
  firstText = '',
  canFind = (_query: string) => true,
) {
  const [text, setText] = useState(firstText);
  const [submitted, setSubmitted] = useState(readEntered(firstText));
  const query = readEntered(text);
  const isFindable = canFind(query);
  const searchQuery = query.length >= 2 && isFindable ? query : undefined;
  const delay = submitted === query ? 0 : TYPING_DELAY;
  const load = async (): Promise<{ found?: Person[]; isLost?: boolean }> => {
    try {
      return { found: await find(query) };
    } catch (error) {
      reportNameFailure('Failed to search Ilumo names:', error);
      return { isLost: isRequestFailure(error) };
    }
  };
  const { data, isLoading, ...search } = useDebouncedQuery(searchQuery, load, delay);
  useRegularRetry(data?.isLost ? search.refetchQuietly : undefined);
  const isSearching = searchQuery !== undefined && !data;
  const found = useLastRows(data?.found, isSearching);
  return {
    text,
    setText,
    query,
    searchNow() {
      setSubmitted(query);
      search.refetch();
    },
    /** Undefined until the first search has finished. While another one runs, its result stays. */
    found: isFindable ? found : [],
    hasFailed: data !== undefined && !data.found,
    isLoading,
    /** Unlike `isLoading`, also true during the delay before the search. */
    isSearching,
  };
}
