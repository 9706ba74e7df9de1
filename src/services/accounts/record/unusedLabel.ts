import type { AccountRecord } from '@/services/model/types';
import { canBeReadAs, mayLookLatin, readLetters } from '@/utils/lookalikes';

function canBeTakenFor(label: string, other: string): boolean {
  const [letters, otherLetters] = [readLetters(label), readLetters(other)];
  return letters === otherLetters || (mayLookLatin(label) && canBeReadAs(letters, [otherLetters]));
}

/**
 * The name that a scanned code or a backup gives to an account, unless another account of the wallet has one that looks
 * like it: whoever made the code may have the account's key as well, and could have it taken for the other one.
 */
export const unusedLabel = (
  label: string | undefined,
  address: string,
  accounts: readonly Pick<AccountRecord, 'address' | 'label'>[],
): string | undefined =>
  label &&
  accounts.some(
    ({ address: otherAddress, label: other }) =>
      other &&
      otherAddress !== address &&
      (canBeTakenFor(label, other) || canBeTakenFor(other, label)),
  )
    ? undefined
    : label;
