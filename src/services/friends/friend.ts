import { generateId } from '@/services/accounts/record/newRecords';
import type { NameInfo } from '@/services/network/types';

export interface Friend {
  id: string;
  /** The record's key, whatever its case. */
  ilumoName: string;
  address: string;
  /** Whose the name is, where that is somebody else (null: nobody). The address follows it only when told to. */
  nameMovedTo?: string | null;
  avatar?: string;
  bio?: string;
  /** All text records of the name. */
  socialLinks?: Record<string, string>;
  addedAt: number;
  isFavorite: boolean;
  profileLastUpdated: number;
  /** Private; never empty. */
  notes?: string;
}

export function newFriend({ name, address, avatar, bio, socialLinks }: NameInfo): Friend {
  const now = Date.now();
  return {
    id: generateId('friend'),
    ilumoName: name,
    address,
    avatar,
    bio,
    socialLinks,
    addedAt: now,
    isFavorite: false,
    profileLastUpdated: now,
  };
}

/** With what the name service says of the name; null when nobody has it. */
export function withProfile(friend: Friend, profile: NameInfo | null): Friend {
  if (!profile) return { ...friend, nameMovedTo: null };
  const { address, avatar, bio, socialLinks } = profile;
  const seen = { ...friend, profileLastUpdated: Date.now() };
  if (address !== friend.address) return { ...seen, nameMovedTo: address };
  return { ...seen, nameMovedTo: undefined, avatar, bio, socialLinks };
}

/** As far as is known. */
export const ownsName = ({ nameMovedTo }: Friend) => nameMovedTo === undefined;

/** Whoever has an address, unless the name that they are known by isn't theirs. */
export const findFriendByAddress = (
  friends: readonly Friend[],
  address: string,
): Friend | undefined => friends.find((friend) => friend.address === address && ownsName(friend));

/** What lists say of a friend who doesn't. */
export const NOT_THEIR_NAME = 'Not the name of this address';

export const findFriendByName = (friends: Friend[], name: string): Friend | undefined =>
  friends.find(({ ilumoName }) => ilumoName.toLowerCase() === name.toLowerCase());

export function matchingFriends(friends: Friend[], query: string): Friend[] {
  if (!query.trim()) return friends;
  const wanted = query.toLowerCase();
  return friends.filter(({ ilumoName, bio, notes }) =>
    [ilumoName, bio, notes].some((text) => text?.toLowerCase().includes(wanted)),
  );
}

/** Favourites first, each group by name. */
export function sortFriends(friends: Friend[]): Friend[] {
  const { compare } = new Intl.Collator();
  return [...friends].sort(
    (a, b) => Number(b.isFavorite) - Number(a.isFavorite) || compare(a.ilumoName, b.ilumoName),
  );
}
