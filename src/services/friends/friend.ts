import { generateId } from '@/services/accounts/record/newRecords';
import type { NameInfo } from '@/services/network/types';

export interface Friend {
  id: string;
  /** Identifies the friend. In lower case. */
  ilumoName: string;
  address: string;
  /**
   * Set when the name no longer belongs to `address`: its new owner, or null without one. `address` changes only when
   * the user confirms it.
   */
  nameMovedTo?: string | null;
  avatar?: string;
  bio?: string;
  /** All text records of the name. */
  socialLinks?: Record<string, string>;
  addedAt: number;
  isFavorite: boolean;
  profileLastUpdated: number;
  /** The user's private notes. Undefined instead of empty. */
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

/** Updates a friend with the name's current profile, which is null when nobody owns the name any more. */
export function withProfile(friend: Friend, profile: NameInfo | null): Friend {
  if (!profile) return { ...friend, nameMovedTo: null };
  const { address, avatar, bio, socialLinks } = profile;
  const updated = { ...friend, profileLastUpdated: Date.now() };
  if (address !== friend.address) return { ...updated, nameMovedTo: address };
  return { ...updated, nameMovedTo: undefined, avatar, bio, socialLinks };
}

/** As of the last profile update. */
export const ownsName = ({ nameMovedTo }: Friend) => nameMovedTo === undefined;

/** Ignores friends whose name no longer belongs to their address. */
export const findFriendByAddress = (
  friends: readonly Friend[],
  address: string,
): Friend | undefined => friends.find((friend) => friend.address === address && ownsName(friend));

/** Shown in lists for a friend for whom `ownsName` is false. */
export const NOT_THEIR_NAME = 'Not the name of this address';

export const findFriendByName = (friends: Friend[], name: string): Friend | undefined =>
  friends.find(({ ilumoName }) => ilumoName === name.toLowerCase());

export function matchingFriends(friends: Friend[], query: string): Friend[] {
  if (!query.trim()) return friends;
  const text = query.toLowerCase();
  return friends.filter(({ ilumoName, bio, notes }) =>
    [ilumoName, bio, notes].some((field) => field?.toLowerCase().includes(text)),
  );
}

/** Favourites first, each group by name. */
export function sortFriends(friends: Friend[]): Friend[] {
  const { compare } = new Intl.Collator();
  return [...friends].sort(
    (a, b) => Number(b.isFavorite) - Number(a.isFavorite) || compare(a.ilumoName, b.ilumoName),
  );
}
