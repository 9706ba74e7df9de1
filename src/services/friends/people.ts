import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';
import { isValidAddress } from '@/utils/codecs/address';
import { findFriendByName, type Friend } from './friend';
import { readFriends } from './storedFriends';

const MAX_RESULTS = 10;

export interface Person {
  address: string;
  name?: string;
  avatar?: string;
  bio?: string;
  /** Set for a friend whose name belongs to another address now. */
  hasLostName?: true;
}

export type NamedPerson = Person & { name: string };

let reading: Promise<Friend[]> | undefined;

/** Lookups that start at the same time, such as those of a list's rows, share one read. */
const loadFriends = () => (reading ??= readFriends().finally(() => (reading = undefined)));

/**
 * The friend who has this name, if it was saved with another address. Names can be sold, but a friend's name stands only
 * for the address that was saved with it. So whatever the name service says about other people goes through this check.
 */
export async function findNamesake(found: Pick<NameInfo, 'name' | 'address'>) {
  const friend = findFriendByName(await loadFriends(), found.name);
  return friend?.address === found.address ? undefined : friend;
}

/** The profiles of other people's addresses. Null for an address without a name or with the name of a friend. */
export async function findProfiles(addresses: string[]): Promise<Map<string, NameInfo | null>> {
  const found = await IlumoService.getInstance().getNames(addresses);
  const check = async ([address, profile]: [string, NameInfo | null]) =>
    [address, profile && (await findNamesake(profile)) ? null : profile] as const;
  return new Map(await Promise.all(Array.from(found, check)));
}

export const findProfile = async (address: string): Promise<NameInfo | null> =>
  (await findProfiles([address])).get(address) ?? null;

/** The results of a search for names, with friends as they were saved. */
export const withFriendsAsSaved = (found: readonly NamedPerson[]): Promise<NamedPerson[]> =>
  Promise.all(
    found.map(async (person) => {
      const friend = await findNamesake(person);
      if (!friend) return person;
      const { ilumoName: name, address, avatar } = friend;
      return { name, address, avatar, hasLostName: true };
    }),
  );

/** Searches by a part of the name. Rejects when the request fails. */
export async function findPeople(query: string): Promise<Person[]> {
  const found = await IlumoService.getInstance().findNames(query);
  return withFriendsAsSaved(found.slice(0, MAX_RESULTS));
}

/** Searches by address or by a part of the name. Profiles are included if the active network has names. */
export async function findAccounts(query: string): Promise<Person[]> {
  if (isValidAddress(query)) return [(await findProfile(query)) ?? { address: query }];
  const found = await findPeople(query);
  const profiles = await findProfiles(found.map(({ address }) => address));
  return found.map((person) => {
    const profile = profiles.get(person.address);
    return { ...person, avatar: person.avatar ?? profile?.avatar, bio: profile?.bio };
  });
}
