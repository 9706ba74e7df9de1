import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';

/** Tells the user how to import a key for an account whose key is on another device. Undefined for other accounts. */
export function importAdvice(account: AccountRecord): string | undefined {
  switch (ownAccount(account).type) {
    case AccountType.LEDGER:
      return 'Its key is on a Ledger. To use a recovery phrase instead, delete it from the account list first.';
    case AccountType.REMOTE_SIGNER:
      return 'Its key is on a signer phone. If that phone is lost or broken, delete the account here first, or type its recovery phrase.';
    default:
      return undefined;
  }
}
