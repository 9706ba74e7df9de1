import { errorMessage } from '../../utils/errorMessage';
import { AccountExistsError, AccountNotFoundError } from './errors';
import { newWallet } from './newRecords';
import { AccountType, type AccountRecord, type WalletRecord, type WalletSettings } from './types';
import { changeWallet, clearWallet, deleteGivenUpKeys, readWallet } from './walletRecord';

export async function getAllAccounts(): Promise<AccountRecord[]> {
  return (await readWallet())?.accounts ?? [];
}

export async function findAccountByAddress(address: string): Promise<AccountRecord | null> {
  return accountAt(await readWallet(), address) ?? null;
}

export async function countAccounts(type?: AccountType): Promise<number> {
  return countOf(await readWallet(), type);
}

export function countOf(wallet: WalletRecord | null, type?: AccountType): number {
  return wallet?.accounts.filter((account) => !type || account.type === type).length ?? 0;
}

export function accountAt(wallet: WalletRecord | null, address: string): AccountRecord | undefined {
  return wallet?.accounts.find((account) => account.address === address);
}

export function accountWithId(wallet: WalletRecord, accountId: string): AccountRecord {
  const account = wallet.accounts.find(({ id }) => id === accountId);
  if (!account) throw new AccountNotFoundError(`Account not found: ${accountId}`);
  return account;
}

export function refuseKnownAddress(
  wallet: WalletRecord | null,
  address: string,
  message = 'Account already exists in wallet',
): void {
  if (accountAt(wallet, address)) throw new AccountExistsError(message);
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

export function withReplaced(wallet: WalletRecord, account: AccountRecord): WalletRecord {
  const accounts = wallet.accounts.map((other) => (other.id === account.id ? account : other));
  return { ...wallet, accounts };
}

export function existing(wallet: WalletRecord | null): WalletRecord {
  if (!wallet) throw new Error('No wallet found');
  return wallet;
}

/** Gives an account as it should be now. Must not change the wallet itself: changes wait for each other. */
export type AccountChange<T extends AccountRecord = AccountRecord> = (
  current: AccountRecord,
  wallet: WalletRecord,
) => T | Promise<T>;

/**
 * Changes one account on the basis of its stored record. Whoever looked something up before (a picture,
 * the rekey state) passes a change of just the fields it owns; the same record back writes nothing.
 */
export function updateAccountMetadata<T extends AccountRecord>(
  accountId: string,
  change: AccountChange<T>,
): Promise<T> {
  return changeWallet(async (found, store) => {
    const wallet = existing(found);
    const current = accountWithId(wallet, accountId);
    const changed = await change(current, wallet);
    if (changed !== current) await store(withReplaced(wallet, changed));
    return changed;
  });
}

/** An empty label removes it. */
export function updateAccountLabel(accountId: string, label: string): Promise<AccountRecord> {
  const trimmed = label.trim() || undefined;
  return updateAccountMetadata(accountId, (account) => ({ ...account, label: trimmed }));
}

export function updateSettings(settings: Partial<WalletSettings>): Promise<WalletSettings> {
  return changeWallet(async (found, store) => {
    const wallet = existing(found);
    const changed = { ...wallet.settings, ...settings };
    await store({ ...wallet, settings: changed });
    return changed;
  });
}

export function setActiveAccount(accountId: string): Promise<void> {
  return changeWallet(async (found, store) => {
    const wallet = existing(found);
    accountWithId(wallet, accountId);
    await store({ ...wallet, activeAccountId: accountId });
  });
}

/** Deletes the account and its key. An unknown id is no error. */
export function deleteAccount(accountId: string): Promise<void> {
  return changeWallet(async (found, store) => {
    const wallet = existing(found);
    const accounts = wallet.accounts.filter(({ id }) => id !== accountId);
    const wasActive = wallet.activeAccountId === accountId;
    const activeAccountId = (wasActive && accounts[0]?.id) || wallet.activeAccountId;
    const changed = givingUpKey({ ...wallet, accounts, activeAccountId }, accountId);
    // The record goes first: the other way round, an app that ends in between shows an account without key
    await store(changed);
    await deleteGivenUpKeys(changed);
  });
}

export function givingUpKey(wallet: WalletRecord, accountId: string): WalletRecord {
  return { ...wallet, keysToDelete: [...(wallet.keysToDelete ?? []), accountId] };
}

/** Replaces the whole wallet, for a restore. */
export function storeWallet(wallet: WalletRecord): Promise<void> {
  return changeWallet((_, store) => store(wallet));
}

export async function clearAllWallets(): Promise<void> {
  try {
    await clearWallet();
    console.log('All wallet data cleared');
  } catch (cause) {
    console.error('Failed to clear wallet data:', cause);
    throw new Error(`Failed to clear wallet data: ${errorMessage(cause)}`, { cause });
  }
}
