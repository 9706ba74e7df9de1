import { distinctLabel } from '@/services/accounts/record/distinctLabel';
import { accountAt } from '@/services/accounts/record/walletAccounts';
import type { AccountRecord } from '@/services/model/types';

/**
 * Accounts that stay on this phone keep their names and pictures, and new ones can't take their names, as the backup may be
 * from a stranger who wants payments to go to another account. Accounts that the restore removes don't count.
 */
export function keepAppearances(
  restored: AccountRecord[],
  current: AccountRecord[] = [],
): AccountRecord[] {
  const staying = current.filter(({ address }) => accountAt({ accounts: restored }, address));
  return restored.map((account) => {
    const before = accountAt({ accounts: staying }, account.address);
    if (!before)
      return { ...account, label: distinctLabel(account.label, account.address, staying) };
    const { label, color, avatarUrl, isHidden } = before;
    return { ...account, label, color, avatarUrl, isHidden };
  });
}
