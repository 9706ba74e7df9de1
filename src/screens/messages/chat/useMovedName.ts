import { useState } from 'react';

import { useFriendsStore } from '@/stores/friendsStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** Nobody waits longer to write, should the name service be silent. */
const LONGEST_CHECK = 5_000;

const friendOf = (address: string) =>
  useFriendsStore.getState().friends.find((friend) => friend.address === address);

/** Has the friend at an address marked if their name isn't theirs. */
export async function checkName(address: string): Promise<void> {
  const { isInitialized, initialize, refreshFriendProfile } = useFriendsStore.getState();
  if (!isInitialized) await initialize();
  const friend = friendOf(address);
  if (friend) await withTimeLimit(refreshFriendProfile(friend.ilumoName), LONGEST_CHECK);
}

/** Of a friend whose name isn't theirs, until somebody says that this address is the one they mean. */
export function useMovedName(address: string) {
  const [isMeant, setIsMeant] = useState(false);
  const friend = useFriendsStore(({ friends }) =>
    friends.find((one) => one.address === address && one.nameMovedTo !== undefined),
  );
  return {
    moved:
      friend && !isMeant
        ? { name: friend.ilumoName, address, movedTo: friend.nameMovedTo ?? undefined }
        : undefined,
    stay: () => setIsMeant(true),
  };
}
