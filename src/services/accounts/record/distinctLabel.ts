import type { AccountRecord } from '@/services/model/types';
import { splitLabel } from '@/services/network/names/accountName';
import { canBeReadAs, mayLookLatin, readLetters } from '@/utils/lookalikes';
import { MAX_LABEL_LENGTH } from '@/utils/sanitizeText';

type Named = Pick<AccountRecord, 'address' | 'label'>;

interface Reading {
  letters: string;
  mayBeLatin: boolean;
}

const read = (text: string): Reading => ({
  letters: readLetters(text),
  mayBeLatin: mayLookLatin(text),
});

const canBeTakenFor = ({ letters, mayBeLatin }: Reading, other: Reading): boolean =>
  letters === other.letters || (mayBeLatin && canBeReadAs(letters, [other.letters]));

/**
 * How an account may be called by somebody who pretends to have it: by its name, alone or followed by up to so many letters of
 * its address. A single letter doesn't count: "Savings 2" is another name, even if the address begins with a 2.
 */
function readNames(account: Named, maxLetters: number): Reading[] {
  if (!account.label) return [];
  const { address } = account;
  const [label] = splitLabel(account);
  const name = read(label);
  const start = readLetters(address.slice(0, maxLetters));
  const additions = [...start].map((_, i) => start.slice(0, i + 1)).slice(1);
  return [
    name,
    read(withAddress(label, address)), // cuts a long name
    ...[...additions, readLetters(address.slice(0, 6) + address.slice(-4))].map((addition) => ({
      letters: name.letters + addition,
      mayBeLatin: true,
    })),
  ];
}

function withAddress(label: string, address: string, length = 4): string {
  const addition = ` (${address.slice(0, length)})`;
  const start = [...label].slice(0, MAX_LABEL_LENGTH - addition.length).join('');
  // With dots in the middle, the name would look like a shortened address
  return start.replace(/[\s.…]+$/, '') + addition;
}

/**
 * The name of an account that comes from a scanned code or a backup. If it can be taken for the name of another account, it
 * is followed by the beginning of its address: "Savings (OZA7)". Whoever made the code may have the account's key as well,
 * and could have it taken for the other one.
 */
export function distinctLabel(
  label: string | undefined,
  address: string,
  accounts: readonly Named[],
): string | undefined {
  if (!label) return label;
  const others = accounts.filter((account) => account.address !== address);
  const reading = read(label);
  const names = others.flatMap((other) => readNames(other, reading.letters.length));
  if (!names.some((name) => canBeTakenFor(reading, name) || canBeTakenFor(name, reading)))
    return label;
  let length = 4;
  // Anybody can make an address that begins like another one
  while (others.some((other) => other.address.startsWith(address.slice(0, length)))) length++;
  return withAddress(label, address, length);
}
