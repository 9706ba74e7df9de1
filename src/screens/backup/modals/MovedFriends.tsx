import { Note } from '@/components/ui/content/Note';
import type { Friend } from '@/services/friends/friend';
import { formatAddress } from '@/services/network/names/addressDisplay';

/** Names all friends whose payments would go to another address after a restore. A stranger could hide one among many. */
export function MovedFriends({ friends }: { friends: Friend[] }) {
  if (friends.length === 0) return null;
  return (
    <Note icon="people-outline" color="warning">
      {friends
        .map(
          ({ ilumoName, address }) =>
            `Your friend ${ilumoName} gets another address: ${formatAddress(address)}.`,
        )
        .join('\n\n')}
    </Note>
  );
}
