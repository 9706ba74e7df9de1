/*
 * Looks up, counts and rewrites accounts in a wallet record without touching storage. The
 * functions that change something return a new record and leave the given one as it was, so
 * nothing lasts until the caller stores the result, for example with the `store` that
 * `changeWallet` passes on. The lookups treat a miss differently: by address it gives undefined,
 * by id it throws.
 */
import { AccountExistsError, AccountNotFoundError } from '@/services/model/errors';
import { canAddKeyTo } from '@/services/model/ownAccount';
import { newWallet } from './newRecords';
import type { AccountRecord, AccountType, WalletRecord } from '@/services/model/types';

export function requireWallet(wallet: WalletRecord | null): WalletRecord {
  if (!wallet) throw new Error('No wallet found');
  return wallet;
}

export function accountAt(
  wallet: Pick<WalletRecord, 'accounts'> | null,
  address: string,
): AccountRecord | undefined {
  return wallet?.accounts.find((account) => account.address === address);
}

export function accountWithId(wallet: WalletRecord, accountId: string): AccountRecord {
  const account = wallet.accounts.find(({ id }) => id === accountId);
  if (!account) throw new AccountNotFoundError(`Account not found: ${accountId}`);
  return account;
}

export function countAccounts(wallet: WalletRecord | null, type?: AccountType): number {
  return wallet?.accounts.filter((account) => !type || account.type === type).length ?? 0;
}

export function assertAddressIsNew(
  wallet: WalletRecord | null,
  address: string,
  message = 'Account already exists in wallet',
): void {
  if (accountAt(wallet, address)) throw new AccountExistsError(message);
}

/** Throws if the wallet already has the account, unless it is a watch account, which can be replaced. */
export function assertCanAddKeyTo(known: AccountRecord | undefined): void {
  if (!canAddKeyTo(known)) throw new AccountExistsError('Account already exists in wallet');
}

/** Adds an account. Creates the wallet if there is none. */
export function withAccount(wallet: WalletRecord | null, account: AccountRecord): WalletRecord {
  if (!wallet) return newWallet([account]);
  // Adding an account doesn't switch the active one, unless the active id matches no account, as
  // after the last account was removed.
  const hasActiveAccount = wallet.accounts.some(({ id }) => id === wallet.activeAccountId);
  return {
    ...wallet,
    accounts: [...wallet.accounts, account],
    activeAccountId: hasActiveAccount ? wallet.activeAccountId : account.id,
  };
}

export function withoutAccount(wallet: WalletRecord, accountId: string): WalletRecord {
  const accounts = wallet.accounts.filter(({ id }) => id !== accountId);
  const wasActive = wallet.activeAccountId === accountId;
  // Removing the active account B from A, B, C makes A active. If no account is left, the old id
  // stays until `withAccount` replaces it.
  const activeAccountId = (wasActive && accounts[0]?.id) || wallet.activeAccountId;
  return { ...wallet, accounts, activeAccountId };
}

export function withReplaced(wallet: WalletRecord, account: AccountRecord): WalletRecord {
  // Accounts are matched by id, so the new record may differ in address or type. An unknown id
  // changes nothing.
  const accounts = wallet.accounts.map((other) => (other.id === account.id ? account : other));
  return { ...wallet, accounts };
}

/** Marks an account's key for deletion by `deleteMarkedKeys`, which also runs at the next start. */
export function withKeyToDelete(wallet: WalletRecord, accountId: string): WalletRecord {
  return { ...wallet, keysToDelete: [...(wallet.keysToDelete ?? []), accountId] };
}
