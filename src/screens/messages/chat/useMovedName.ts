import { useState } from 'react';

import { findFriendByAddress } from '@/services/friends/friend';
import { useFriendsStore } from '@/stores/friendsStore';
import { withTimeLimit } from '@/utils/async/withTimeLimit';

/** Messages can be sent after this time, even if the name service has not responded. */
const NAME_CHECK_TIMEOUT_MS = 5_000;

/**
 * Updates the friend's profile in the store, including `nameMovedTo`, which `useMovedName` reads. A friend with several
 * names has a profile for each.
 */
export async function checkFriendName(address: string): Promise<void> {
  const { isInitialized, initialize, refreshFriendProfile } = useFriendsStore.getState();
  if (!isInitialized) await initialize();
  const profiles = useFriendsStore.getState().friends.filter((one) => one.address === address);
  const checks = profiles.map(({ ilumoName }) => refreshFriendProfile(ilumoName));
  await withTimeLimit(Promise.all(checks), NAME_CHECK_TIMEOUT_MS);
}

/** Set if none of the friend's names belongs to this address any more, until the user chooses to keep the address. */
export function useMovedName(address: string) {
  const [isAddressKept, setIsAddressKept] = useState(false);
  const friend = useFriendsStore(({ friends }) =>
    findFriendByAddress(friends, address)
      ? undefined
      : friends.find((one) => one.address === address),
  );
  return {
    movedName:
      friend && !isAddressKept
        ? { name: friend.ilumoName, address, movedTo: friend.nameMovedTo ?? undefined }
        : undefined,
    keepAddress: () => setIsAddressKept(true),
  };
}
