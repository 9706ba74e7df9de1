import { type AccountRecord, AccountType } from '@/services/model/types';
import { type NetworkId, shortNetworkName } from '@/services/network/networks';

/** Returns an empty string for an account whose key is on this phone. */
export function getAccountTypeLabel(
  account: AccountRecord,
  accounts: AccountRecord[],
  lostNetworks: readonly NetworkId[],
): string {
  const isOwn =
    account.type === AccountType.REKEYED ? account.canSign : account.type !== AccountType.WATCH;
  if (isOwn && lostNetworks.length > 0)
    return `No Key on ${lostNetworks.map(shortNetworkName).join(' and ')}`;
  switch (account.type) {
    case AccountType.WATCH:
      return 'Watch Only';
    case AccountType.LEDGER:
      return 'Ledger';
    case AccountType.REMOTE_SIGNER:
      return 'Airgap';
    case AccountType.REKEYED: {
      const { authAddress, canSign } = account;
      const isSignedBy = (type: AccountType) =>
        accounts.some((other) => other.type === type && other.address === authAddress);
      if (isSignedBy(AccountType.LEDGER)) return 'Ledger';
      if (isSignedBy(AccountType.REMOTE_SIGNER)) return 'Airgap';
      return canSign ? 'Rekeyed' : 'Rekeyed (No Key)';
    }
    default:
      return '';
  }
}
