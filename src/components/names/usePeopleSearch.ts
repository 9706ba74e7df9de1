import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { reportNameFailure } from '@/services/network/names/ilumoApi';
import type { Person } from '@/services/network/names/people';
import { isValidAddress } from '@/utils/codecs/address';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';

const TYPING_PAUSE = 400;

/** Where people are known by name, an address finds nobody. */
export const isNoAddress = (query: string) => !isValidAddress(query);

/** A text that is searched for once it has stood for a moment. Only the answer to the present text shows. */
export function usePeopleSearch(
  find: (query: string) => Promise<Person[]>,
  firstText = '',
  canFind = (_query: string) => true,
) {
  const [text, setText] = useState(firstText);
  const [submitted, setSubmitted] = useState<string>();
  const query = stripUnsafeCharacters(text).trim();
  const isInVain = !canFind(query);
  const wanted = query.length >= 2 && !isInVain ? query : undefined;
  const pause = submitted === query ? 0 : TYPING_PAUSE;
  const ask = async (): Promise<{ found?: Person[] }> => {
    try {
      return { found: await find(query) };
    } catch (error) {
      reportNameFailure('Failed to search Ilumo names:', error);
      return {};
    }
  };
  const { answer, isAsking, askAgain } = useDebouncedQuery(wanted, ask, pause);
  return {
    text,
    setText,
    query,
    searchNow() {
      setSubmitted(query);
      askAgain();
    },
    /** Absent until something was searched for. */
    found: isInVain ? [] : answer?.found,
    hasFailed: answer !== undefined && !answer.found,
    isAsking,
    /** Also while the text may still change. */
    isSearching: wanted !== undefined && !answer,
  };
}
