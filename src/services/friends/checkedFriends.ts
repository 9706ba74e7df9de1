import type { Friend } from '@/services/friends/friend';
import { canBeRegistered } from '@/services/network/names/nameRows';
import { isValidAddress } from '@/utils/codecs/address';
import { isObject, listOf, membersOf, numberOf, textOf } from '@/utils/json/members';

/** The friends of a backup that have an address and a name that can be registered, each name once. */
export function checkedFriends(entries: unknown): Friend[] | undefined {
  const byName = new Map<string, Friend>();
  for (const friend of listOf(entries).map(membersOf)) {
    const ilumoName = textOf(friend.ilumoName);
    const address = textOf(friend.address);
    if (!ilumoName || !canBeRegistered(ilumoName)) continue;
    if (!address || !isValidAddress(address)) continue;
    if (byName.has(ilumoName.toLowerCase())) continue;
    const addedAt = numberOf(friend.addedAt) ?? Date.now();
    byName.set(ilumoName.toLowerCase(), {
      id: textOf(friend.id) ?? `friend_${addedAt}_${byName.size}`,
      ilumoName,
      address,
      avatar: textOf(friend.avatar),
      bio: textOf(friend.bio),
      socialLinks: isObject(friend.socialLinks) ? textsOf(friend.socialLinks) : undefined,
      addedAt,
      isFavorite: friend.isFavorite === true,
      profileLastUpdated: numberOf(friend.profileLastUpdated) ?? addedAt,
      notes: textOf(friend.notes),
    });
  }
  return byName.size > 0 ? [...byName.values()] : undefined;
}

const textsOf = (record: object): Record<string, string> =>
  Object.fromEntries(Object.entries(record).filter(([, text]) => typeof text === 'string'));
