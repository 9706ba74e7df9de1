import { storage } from '@/platform/adapters';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import { parseJson } from '@/utils/json/parseJson';
import { readWallet } from './walletRecord';

const REPORTED_KEY = 'zun_missing_keys_told';

/**
 * Whether the account's key should be on this phone, but is missing. A phone's system backup contains the wallet record,
 * but not the keys. Rejects if that can't be read.
 */
export const isKeyMissing = async (account: AccountRecord): Promise<boolean> =>
  hasOwnKey(account) && !(await AccountSecureStorage.hasKey(account.id));

/** Rejects if the keys can't be read. */
async function accountsWithoutKeys(): Promise<AccountRecord[]> {
  const missing: AccountRecord[] = [];
  for (const account of (await readWallet())?.accounts ?? []) {
    if (await isKeyMissing(account)) missing.push(account);
  }
  return missing;
}

/** The same, but never rejects: a key that can't be read now isn't called missing. */
export const findMissingKeys = (): Promise<AccountRecord[]> =>
  accountsWithoutKeys().catch(() => []);

/** Accounts with a missing key that the user hasn't been told about. */
export async function findUnreportedMissingKeys(): Promise<AccountRecord[]> {
  const missing = await accountsWithoutKeys();
  const reported = parseJson<string[]>(await storage.getItem(REPORTED_KEY)) ?? [];
  const stillMissing = reported.filter((id) => missing.some((account) => account.id === id));
  // A key that was imported again can be missing on the next phone again, where this list is restored too
  if (stillMissing.length < reported.length) await storeReported(stillMissing);
  return missing.filter(({ id }) => !reported.includes(id));
}

export async function markMissingKeysReported(accounts: AccountRecord[]): Promise<void> {
  const reported = parseJson<string[]>(await storage.getItem(REPORTED_KEY)) ?? [];
  await storeReported([...new Set([...reported, ...accounts.map(({ id }) => id)])]);
}

const storeReported = (ids: string[]): Promise<void> =>
  ids.length > 0
    ? storage.setItem(REPORTED_KEY, JSON.stringify(ids))
    : storage.removeItem(REPORTED_KEY);
