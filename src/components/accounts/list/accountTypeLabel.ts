import { findKeyHolder } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { AVAILABLE_NETWORKS, shortNetworkName } from '@/services/network/networks';
import type { Control } from '@/services/secure/signers';
import type { AccountState } from '@/stores/wallet/types';

/** Returns an empty string for an account whose key is on this phone. */
export function getAccountTypeLabel(
  account: AccountRecord,
  accounts: AccountRecord[],
  control: AccountState['control'],
): string {
  const namesWhere = (...states: (Control | undefined)[]) =>
    AVAILABLE_NETWORKS.filter((id) => states.includes(control[id]))
      .map(shortNetworkName)
      .join(' and ');
  const isOwn =
    account.type === AccountType.REKEYED ? account.canSign : account.type !== AccountType.WATCH;
  if (isOwn && namesWhere('lost')) return `No Key on ${namesWhere('lost')}`;
  const watchedOn = namesWhere('signs') && namesWhere('lost', 'unused');
  switch (account.type) {
    case AccountType.WATCH:
      return watchedOn ? `Watch Only on ${watchedOn}` : 'Watch Only';
    case AccountType.LEDGER:
      return 'Ledger';
    case AccountType.REMOTE_SIGNER:
      return 'Airgap';
    case AccountType.REKEYED: {
      const keyLocation = findKeyHolder({ accounts }, account.authAddress)?.type;
      if (keyLocation === AccountType.LEDGER) return 'Ledger';
      if (keyLocation === AccountType.REMOTE_SIGNER) return 'Airgap';
      return account.canSign ? 'Rekeyed' : 'Rekeyed (No Key)';
    }
    default:
      return '';
  }
}
