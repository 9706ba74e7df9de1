import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { type Friend, NOT_THEIR_NAME, ownsName } from '@/services/friends/friend';
import { NamePicture } from './NamePicture';
import { isOthersName } from './recipient';
import { RecipientRow } from './RecipientRow';

/** A friend who can be paid. A restored backup may have brought one, whose name only looks like somebody's. */
export function FriendRow({ friend, onPress }: { friend: Friend; onPress: () => void }) {
  const { ilumoName, address, avatar, isFavorite } = friend;
  const { data } = useDebouncedQuery(`${ilumoName} ${address}`, () =>
    isOthersName(ilumoName, address),
  );
  const isTheirs = ownsName(friend) && !data?.isOthers;
  return (
    <RecipientRow
      picture={<NamePicture name={ilumoName} avatar={avatar} />}
      title={isFavorite ? `${ilumoName} ★` : ilumoName}
      address={address}
      caption={isTheirs ? undefined : NOT_THEIR_NAME}
      onPress={onPress}
    />
  );
}
