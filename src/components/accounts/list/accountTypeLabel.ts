import { type AccountRecord, AccountType } from '@/services/model/types';

/** Returns an empty string for an account whose key is on this phone. */
export function getAccountTypeLabel(account: AccountRecord, accounts: AccountRecord[]): string {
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
