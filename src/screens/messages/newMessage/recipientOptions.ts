import type { Person } from '@/services/friends/people';
import { isValidAddress } from '@/utils/codecs/address';

export interface RecipientOption {
  address: string;
  name?: string;
  avatar?: string;
  isFriend: boolean;
}

const MAX_OPTIONS = 10;

/** The people who match a query: friends first, then the results of the search in `found`. */
export function recipientOptions(
  query: string,
  friends: readonly { address: string; ilumoName: string; avatar?: string }[],
  found: readonly Person[] = [],
): RecipientOption[] {
  const all = friends.map(({ address, ilumoName: name, avatar }) => ({
    address,
    name,
    avatar,
    isFriend: true,
  }));
  const friendAt = (address: string) => all.find((friend) => friend.address === address);
  if (!query) return all;
  if (isValidAddress(query)) return [friendAt(query) ?? { address: query, isFriend: false }];

  const matches = all.filter(({ name, address }) =>
    [name, address].some((text) => text.toLowerCase().includes(query.toLowerCase())),
  );
  if (found.length === 0) return matches.slice(0, 5);

  const options: RecipientOption[] = matches.slice(0, 3);
  for (const { name, address, avatar } of found) {
    if (options.some((option) => option.address === address)) continue;
    options.push({ name, address, avatar, isFriend: friendAt(address) !== undefined });
  }
  return options.slice(0, MAX_OPTIONS);
}
