import { useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { findFriendByName } from '@/services/friends/friend';
import { useSortedFriends } from '@/stores/friendsStore';

/** Adds and removes friends, one at a time: the second tap of a double tap would fail with "already exists". */
export function useFriendship() {
  const friends = useSortedFriends();
  const [changingName, setChangingName] = useState<string>();
  const { run } = useOneAtATime();
  return {
    changingName,
    isFriend: (name: string) => findFriendByName(friends, name) !== undefined,
    change(name: string, action: () => Promise<void>, defaultMessage: string) {
      void run(() => {
        setChangingName(name);
        return action()
          .catch((error: Error) => showDialog('Error', error.message || defaultMessage))
          .finally(() => setChangingName(undefined));
      });
    },
  };
}
