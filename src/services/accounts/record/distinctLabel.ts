import type { AccountRecord } from '@/services/model/types';
import { canBeReadAs, mayLookLatin, readLetters } from '@/utils/lookalikes';
import { MAX_LABEL_LENGTH } from '@/utils/sanitizeText';

type Named = Pick<AccountRecord, 'address' | 'label'>;

function canBeTakenFor(label: string, other: string): boolean {
  const [letters, otherLetters] = [readLetters(label), readLetters(other)];
  return letters === otherLetters || (mayLookLatin(label) && canBeReadAs(letters, [otherLetters]));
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
  const others = accounts.filter((account) => account.address !== address);
  // Somebody may also use the addition, to pretend that the account is the other one
  const names = others.flatMap((other) =>
    other.label ? [other.label, withAddress(other.label, other.address)] : [],
  );
  if (!label || !names.some((name) => canBeTakenFor(label, name) || canBeTakenFor(name, label)))
    return label;
  let length = 4;
  // Anybody can make an address that begins like another one
  while (others.some((other) => other.address.startsWith(address.slice(0, length)))) length++;
  return withAddress(label, address, length);
}
