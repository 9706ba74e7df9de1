import { generateId } from '@/services/accounts/record/newRecords';
import type { NameInfo } from '@/services/network/types';

export interface Friend {
  id: string;
  /** The record's key, whatever its case. */
  ilumoName: string;
  address: string;
  /** Whose the name is by now, where that is somebody else: the address follows it only when told to. */
  nameMovedTo?: string;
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

export function withProfile(
  friend: Friend,
  { address, avatar, bio, socialLinks }: NameInfo,
): Friend {
  const seen = { ...friend, profileLastUpdated: Date.now() };
  if (address !== friend.address) return { ...seen, nameMovedTo: address };
  return { ...seen, nameMovedTo: undefined, avatar, bio, socialLinks };
}

/** Whoever has an address, unless the name that they are known by is somebody else's by now. */
export const friendAt = (friends: readonly Friend[], address: string): Friend | undefined =>
  friends.find((friend) => friend.address === address && !friend.nameMovedTo);

export const findFriend = (friends: Friend[], name: string): Friend | undefined =>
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
