import { generateId } from '@/services/accounts/record/newRecords';
import type { NameInfo } from '@/services/network/types';

export interface Friend {
  id: string;
  /** The record's key, whatever its case. The address follows the name. */
  ilumoName: string;
  address: string;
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
  return { ...friend, address, avatar, bio, socialLinks, profileLastUpdated: Date.now() };
}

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
