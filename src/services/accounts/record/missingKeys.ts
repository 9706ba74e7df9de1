import { storage } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import { parseJson } from '@/utils/json/parseJson';
import { readWallet } from './walletRecord';

const TOLD_KEY = 'zun_missing_keys_told';

/**
 * The accounts that should have a key on this phone and have none: the system's backup takes the wallet to a new
 * phone, but not its keys. Rejects when the keys can't be read, which says nothing about them.
 */
async function accountsWithoutKeys(): Promise<AccountRecord[]> {
  const missing: AccountRecord[] = [];
  for (const account of (await readWallet())?.accounts ?? []) {
    if (hasOwnKey(account) && !(await AccountSecureStorage.hasKey(account.id)))
      missing.push(account);
  }
  return missing;
}

/** Those of which nobody has read yet. */
export async function untoldMissingKeys(): Promise<AccountRecord[]> {
  const missing = await accountsWithoutKeys();
  const told = parseJson<string[]>(await storage.getItem(TOLD_KEY)) ?? [];
  const stillMissing = told.filter((id) => missing.some((account) => account.id === id));
  // Once a key is back it may be lost anew: this note moves to the next phone too
  if (stillMissing.length < told.length) await noteTold(stillMissing);
  return missing.filter(({ id }) => !told.includes(id));
}

export async function markMissingKeysTold(accounts: AccountRecord[]): Promise<void> {
  const told = parseJson<string[]>(await storage.getItem(TOLD_KEY)) ?? [];
  await noteTold([...new Set([...told, ...accounts.map(({ id }) => id)])]);
}

const noteTold = (ids: string[]): Promise<void> =>
  ids.length > 0 ? storage.setItem(TOLD_KEY, JSON.stringify(ids)) : storage.removeItem(TOLD_KEY);
