/*
 * Turns a search text into a list of people using the Ilumo name service. A valid address gives
 * exactly one person, and other texts go through the name search, whose matches are then completed
 * with profile details.
 */
import { IlumoService } from '@/services/network/names/ilumo';
import { isValidAddress } from '@/utils/codecs/address';

const MOST = 10;

export interface Person {
  address: string;
  name?: string;
  avatar?: string;
  bio?: string;
}

/** Each name once. */
export async function findNames(query: string): Promise<Person[]> {
  const ilumo = IlumoService.getInstance();
  const found = await ilumo.whileEnabled(() => ilumo.findNames(query));
  const names = found.map(({ name }) => name);
  // A match is kept only at the first place of its name. For the names a, b, a, the third has
  // index 0 but stands at place 2, so it is dropped. Cutting after this step keeps duplicates from
  // using up the 10 places.
  return found.filter(({ name }, place) => names.indexOf(name) === place).slice(0, MOST);
}

/** By address or name, with what their profiles say where the active network has names. */
export async function findAccounts(query: string): Promise<Person[]> {
  const ilumo = IlumoService.getInstance();
  // An address without a name is still a result, with the address as its only field.
  if (isValidAddress(query)) return [(await ilumo.getName(query)) ?? { address: query }];
  const found = await findNames(query);
  const profiles = await ilumo.getNames(found.map(({ address }) => address));
  return found.map((person) => {
    const profile = profiles.get(person.address);
    // The match's own avatar wins over the profile's. Without a profile the person stays in the
    // list and the bio is undefined.
    return { ...person, avatar: person.avatar ?? profile?.avatar, bio: profile?.bio };
  });
}
