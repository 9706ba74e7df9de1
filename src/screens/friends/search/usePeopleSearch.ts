import { useState } from 'react';

import { useAnswer } from '@/components/hooks/useAnswer';
import { showDialog } from '@/platform/dialogs/dialogs';
import { findFriend } from '@/services/friends/friend';
import { reportNameFailure } from '@/services/network/names/ilumoApi';
import { useSortedFriends } from '@/stores/friendsStore';
import type { Person } from './people';

const TYPING_PAUSE = 400;

/** A text that is searched for once it has stood for a moment. Only the answer to the present text shows. */
export function usePeopleSearch(
  find: (query: string) => Promise<Person[]>,
  firstText = '',
  canFind = (_query: string) => true,
) {
  const [text, setText] = useState(firstText);
  const [submitted, setSubmitted] = useState<string>();
  const query = text.trim();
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
  const { answer, askAgain } = useAnswer(wanted, ask, pause);
  return {
    text,
    setText,
    searchNow() {
      setSubmitted(query);
      askAgain();
    },
    /** Absent until something was searched for. */
    found: isInVain ? [] : answer?.found,
    hasFailed: answer !== undefined && !answer.found,
    isSearching: wanted !== undefined && !answer,
  };
}

/** Who is a friend, and one change at a time: a second tap must not end in "already exists". */
export function useFriendship() {
  const friends = useSortedFriends();
  const [changing, setChanging] = useState<string>();
  return {
    changing,
    isFriend: (name: string) => findFriend(friends, name) !== undefined,
    change(name: string, work: () => Promise<void>, otherwise: string) {
      setChanging(name);
      void work()
        .catch((error: Error) => showDialog('Error', error.message || otherwise))
        .finally(() => setChanging(undefined));
    },
  };
}
