import { AccountExistsError, AccountNotFoundError } from '@/services/model/errors';
import { canAddKeyTo } from '@/services/model/ownAccount';
import { newWallet } from './newRecords';
import type { AccountRecord, AccountType, WalletRecord } from '@/services/model/types';

export function existing(wallet: WalletRecord | null): WalletRecord {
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

export function refuseKnownAddress(
  wallet: WalletRecord | null,
  address: string,
  message = 'Account already exists in wallet',
): void {
  if (accountAt(wallet, address)) throw new AccountExistsError(message);
}

/** Whoever brings the key of an account that is only watched takes it over. */
export function refuseSigned(known: AccountRecord | undefined): void {
  if (!canAddKeyTo(known)) throw new AccountExistsError('Account already exists in wallet');
}

/** The wallet with one more account, which makes the wallet when it is the first. */
export function withAccount(wallet: WalletRecord | null, account: AccountRecord): WalletRecord {
  if (!wallet) return newWallet([account]);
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
  const activeAccountId = (wasActive && accounts[0]?.id) || wallet.activeAccountId;
  return { ...wallet, accounts, activeAccountId };
}

export function withReplaced(wallet: WalletRecord, account: AccountRecord): WalletRecord {
  const accounts = wallet.accounts.map((other) => (other.id === account.id ? account : other));
  return { ...wallet, accounts };
}

/** Notes a key as one to delete. `deleteGivenUpKeys` does it, at the next start if need be. */
export function givingUpKey(wallet: WalletRecord, accountId: string): WalletRecord {
  return { ...wallet, keysToDelete: [...(wallet.keysToDelete ?? []), accountId] };
}
