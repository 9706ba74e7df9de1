import type { AccountRecord } from '@/services/model/types';
import { normalizeLookalikes } from '@/services/network/tokens/lookalikeNames';

/** Gives labels that look the same the same result, as far as it is known what their letters look like. */
function fold(label = ''): string {
  const letters = normalizeLookalikes(label);
  return /^[^?]+$/.test(letters) ? letters : label.replace(/\s/g, '').toLowerCase();
}

/**
 * The name that a scanned code gives to an account, unless another account of the wallet has it: the author of the code
 * may have the account's key as well, and could have it taken for the other one.
 */
export const unusedLabel = (
  label: string | undefined,
  address: string,
  accounts: readonly Pick<AccountRecord, 'address' | 'label'>[],
): string | undefined =>
  accounts.some((other) => other.address !== address && fold(other.label) === fold(label))
    ? undefined
    : label;
