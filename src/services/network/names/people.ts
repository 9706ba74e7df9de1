import { isValidAddress } from '@/utils/codecs/address';
import { IlumoService } from './ilumo';

/** More names than people look through. */
const MAX_RESULTS = 10;

export interface Person {
  address: string;
  name?: string;
  avatar?: string;
  bio?: string;
}

/** By a part of their name. Fails when that can't be told. */
export async function findPeople(query: string): Promise<Person[]> {
  return (await IlumoService.getInstance().findNames(query)).slice(0, MAX_RESULTS);
}

/** By address or name, with what their profiles say where the active network has names. */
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
