import { useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { findFriendByName } from '@/services/friends/friend';
import { useSortedFriends } from '@/stores/friendsStore';

/** Who is a friend, and one change at a time: a second tap must not end in "already exists". */
export function useFriendship() {
  const friends = useSortedFriends();
  const [changing, setChanging] = useState<string>();
  return {
    changing,
    isFriend: (name: string) => findFriendByName(friends, name) !== undefined,
    change(name: string, work: () => Promise<void>, otherwise: string) {
      setChanging(name);
      void work()
        .catch((error: Error) => showDialog('Error', error.message || otherwise))
        .finally(() => setChanging(undefined));
    },
  };
}
