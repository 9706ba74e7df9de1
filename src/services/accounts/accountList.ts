import { errorMessage } from '@/utils/errors/errorMessage';
import type { AccountRecord, WalletRecord, WalletSettings } from '@/services/model/types';
import {
  accountAt,
  accountWithId,
  requireWallet,
  withKeyToDelete,
  withReplaced,
  withoutAccount,
} from './record/walletAccounts';
import { changeWallet, clearWallet, deleteMarkedKeys, readWallet } from './record/walletRecord';

export async function getAllAccounts(): Promise<AccountRecord[]> {
  return (await readWallet())?.accounts ?? [];
}

export async function findAccountByAddress(address: string): Promise<AccountRecord | null> {
  return accountAt(await readWallet(), address) ?? null;
}

/** Returns the changed account. It must not call functions that change the wallet: that would be a deadlock. */
export type AccountChange<T extends AccountRecord = AccountRecord> = (
  current: AccountRecord,
  wallet: WalletRecord,
) => T | Promise<T>;

/**
 * Changes one account. `change` gets the record as it is stored now, and should replace only the fields that it is
 * about. If it returns the same object, nothing is written.
 */
export function updateAccountMetadata<T extends AccountRecord>(
  accountId: string,
  change: AccountChange<T>,
): Promise<T> {
  return changeWallet(async (found, store) => {
    const wallet = requireWallet(found);
    const current = accountWithId(wallet, accountId);
    const changed = await change(current, wallet);
    if (changed !== current) await store(withReplaced(wallet, changed));
    return changed;
  });
}

/** An empty label removes the existing one. */
export function updateAccountLabel(accountId: string, label: string): Promise<AccountRecord> {
  const trimmed = label.trim() || undefined;
  return updateAccountMetadata(accountId, (account) => ({ ...account, label: trimmed }));
}

export function updateSettings(settings: Partial<WalletSettings>): Promise<WalletSettings> {
  return changeWallet(async (found, store) => {
    const wallet = requireWallet(found);
    const changed = { ...wallet.settings, ...settings };
    await store({ ...wallet, settings: changed });
    return changed;
  });
}

export function setActiveAccount(accountId: string): Promise<void> {
  return changeWallet(async (found, store) => {
    const wallet = requireWallet(found);
    const { id } = accountWithId(wallet, accountId);
    if (id !== wallet.activeAccountId) await store({ ...wallet, activeAccountId: id });
  });
}

/** Deletes the account and its key. Unknown ids are ignored. */
export function deleteAccount(accountId: string): Promise<void> {
  return changeWallet(async (found, store) => {
    const changed = withKeyToDelete(withoutAccount(requireWallet(found), accountId), accountId);
    // The key is deleted last, as no account may be listed without its key
    await store(changed);
    await deleteMarkedKeys(changed);
  });
}

/** Replaces the whole wallet. */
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
