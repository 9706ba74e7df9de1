import { appStorage } from '@/platform/storage/appStorage';
import { parseJson } from '@/utils/json/parseJson';
import type { Friend } from './friend';

export const FRIENDS_KEY = '@friends/list';
const UNREADABLE_KEY = '@friends/unreadable';

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** A restored list was checked by nobody: what is no friend is left out. */
const friendsIn = (records: (Friend | null)[]): Friend[] =>
  records.flatMap((record) => {
    if (!record || !textOf(record.ilumoName) || !textOf(record.address)) return [];
    const { bio, notes, isFavorite } = record;
    return { ...record, bio: textOf(bio), notes: textOf(notes), isFavorite: isFavorite === true };
  });

/** A value that is no list counts as an empty one, once it is put where the next write won't reach it. */
export async function readFriends(): Promise<Friend[]> {
  const text = await appStorage.getItem(FRIENDS_KEY);
  if (!text) return [];
  const friends = parseJson(text, friendsIn);
  if (friends) return friends;
  console.error('The stored list of friends is unreadable');
  await appStorage.setItem(UNREADABLE_KEY, text);
  return [];
}

export const writeFriends = (friends: Friend[]): Promise<void> =>
  appStorage.setItem(FRIENDS_KEY, JSON.stringify(friends));
