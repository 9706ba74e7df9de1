import type { Friend } from './friend';
import { canBeRegistered, readName } from '@/services/network/names/nameRows';
import { isValidAddress } from '@/utils/codecs/address';
import { isObject, asArray, asObject, asNumber, asText } from '@/utils/json/untrustedJson';

/** The valid friends of a backup, without duplicate names. Undefined when there are none. */
export function checkedFriends(entries: unknown): Friend[] | undefined {
  const byName = new Map<string, Friend>();
  for (const friend of asArray(entries).map(asObject)) {
    const ilumoName = readName(friend.ilumoName);
    const address = asAddress(friend.address);
    if (!canBeRegistered(ilumoName) || !address) continue;
    if (byName.has(ilumoName)) continue;
    const addedAt = asNumber(friend.addedAt) ?? Date.now();
    byName.set(ilumoName, {
      id: asText(friend.id) ?? `friend_${addedAt}_${byName.size}`,
      ilumoName,
      address,
      nameMovedTo: friend.nameMovedTo === null ? null : asAddress(friend.nameMovedTo),
      avatar: asText(friend.avatar),
      bio: asText(friend.bio),
      socialLinks: isObject(friend.socialLinks) ? textsOf(friend.socialLinks) : undefined,
      addedAt,
      isFavorite: friend.isFavorite === true,
      profileLastUpdated: asNumber(friend.profileLastUpdated) ?? addedAt,
      notes: asText(friend.notes),
    });
  }
  return byName.size > 0 ? [...byName.values()] : undefined;
}

function asAddress(value: unknown): string | undefined {
  const text = asText(value);
  return text && isValidAddress(text) ? text : undefined;
}

const textsOf = (record: object): Record<string, string> =>
  Object.fromEntries(Object.entries(record).filter(([, text]) => typeof text === 'string'));
