import { generalStorage } from '@/platform/storage/generalStorage';
import { readName } from '@/services/network/names/nameRows';
import { parseJson } from '@/utils/json/parseJson';
import type { Friend } from './friend';

export const FRIENDS_KEY = '@friends/list';
const UNREADABLE_KEY = '@friends/unreadable';

const textOf = (value: unknown) => (typeof value === 'string' ? value : undefined);

/** Leaves out invalid records, which a list restored by an earlier version can contain. */
const friendsIn = (records: (Friend | null)[]): Friend[] =>
  records.flatMap((record) => {
    const ilumoName = readName(record?.ilumoName);
    if (!record || !ilumoName || !textOf(record.address)) return [];
    const [bio, notes] = [textOf(record.bio), textOf(record.notes)];
    return { ...record, ilumoName, bio, notes, isFavorite: record.isFavorite === true };
  });

/** An unreadable list counts as empty. It is first copied to another key, as the next write would overwrite it. */
export async function readFriends(): Promise<Friend[]> {
  const text = await generalStorage.getItem(FRIENDS_KEY);
  if (!text) return [];
  const friends = parseJson(text, friendsIn);
  if (friends) return friends;
  console.error('The stored list of friends is unreadable');
  await generalStorage.setItem(UNREADABLE_KEY, text);
  return [];
}

export const writeFriends = (friends: Friend[]): Promise<void> =>
  generalStorage.setItem(FRIENDS_KEY, JSON.stringify(friends));
