import { useState } from 'react';

import { useFriendsStore } from '@/stores/friendsStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** Messages can be sent after this time, even if the name service has not responded. */
const NAME_CHECK_TIMEOUT_MS = 5_000;

const findFriend = (address: string) =>
  useFriendsStore.getState().friends.find((friend) => friend.address === address);

/** Updates the friend's profile in the store, including `nameMovedTo`, which `useMovedName` reads. */
export async function checkFriendName(address: string): Promise<void> {
  const { isInitialized, initialize, refreshFriendProfile } = useFriendsStore.getState();
  if (!isInitialized) await initialize();
  const friend = findFriend(address);
  if (friend) await withTimeLimit(refreshFriendProfile(friend.ilumoName), NAME_CHECK_TIMEOUT_MS);
}

/** Set if the friend's name no longer belongs to this address, until the user chooses to keep the address. */
export function useMovedName(address: string) {
  const [isAddressKept, setIsAddressKept] = useState(false);
  const friend = useFriendsStore(({ friends }) =>
    friends.find((one) => one.address === address && one.nameMovedTo !== undefined),
  );
  return {
    movedName:
      friend && !isAddressKept
        ? { name: friend.ilumoName, address, movedTo: friend.nameMovedTo ?? undefined }
        : undefined,
    keepAddress: () => setIsAddressKept(true),
  };
}
