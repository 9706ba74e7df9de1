import { errorMessage } from '@/utils/errors/errorMessage';
import type { AccountRecord, WalletRecord, WalletSettings } from '@/services/model/types';
import {
  accountAt,
  accountWithId,
  existing,
  givingUpKey,
  withReplaced,
  withoutAccount,
} from './record/walletAccounts';
import { changeWallet, clearWallet, deleteGivenUpKeys, readWallet } from './record/walletRecord';

export async function getAllAccounts(): Promise<AccountRecord[]> {
  return (await readWallet())?.accounts ?? [];
}

export async function findAccountByAddress(address: string): Promise<AccountRecord | null> {
  return accountAt(await readWallet(), address) ?? null;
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
    const { id } = accountWithId(wallet, accountId);
    await store({ ...wallet, activeAccountId: id });
  });
}

/** Deletes the account and its key. An unknown id is no error. */
export function deleteAccount(accountId: string): Promise<void> {
  return changeWallet(async (found, store) => {
    const changed = givingUpKey(withoutAccount(existing(found), accountId), accountId);
    // The key goes last: an account must never be listed without it
    await store(changed);
    await deleteGivenUpKeys(changed);
  });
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
