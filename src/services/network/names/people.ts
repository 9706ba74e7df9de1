import { isValidAddress } from '@/utils/codecs/address';
import { IlumoService } from './ilumo';

const MAX_RESULTS = 10;

export interface Person {
  address: string;
  name?: string;
  avatar?: string;
  bio?: string;
}

/** Searches by a part of the name. Rejects when the request fails. */
export async function findPeople(query: string): Promise<Person[]> {
  return (await IlumoService.getInstance().findNames(query)).slice(0, MAX_RESULTS);
}

/** Searches by address or by a part of the name. Profiles are included if the active network has names. */
export async function findAccounts(query: string): Promise<Person[]> {
  const ilumo = IlumoService.getInstance();
  if (isValidAddress(query)) return [(await ilumo.getName(query)) ?? { address: query }];
  const found = await findPeople(query);
  const profiles = await ilumo.getNames(found.map(({ address }) => address));
  return found.map((person) => {
    const profile = profiles.get(person.address);
    return { ...person, avatar: person.avatar ?? profile?.avatar, bio: profile?.bio };
  });
}
