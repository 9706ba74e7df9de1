import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { type Friend, NOT_THEIR_NAME, ownsName } from '@/services/friends/friend';
import { NamePicture } from './NamePicture';
import { isOthersName } from './recipient';
import { RecipientRow } from './RecipientRow';

/** Warns if the name doesn't belong to the friend's address, as the friend may come from a manipulated backup. */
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
