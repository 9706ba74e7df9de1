import { secureStorage, storage } from '@/platform/adapters';
import { errorMessage } from '@/utils/errors/errorMessage';
import { taskQueue } from '@/utils/async/taskQueue';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { deleteDamagedWallets, archiveDamagedWallet, rebuildWallet } from './damagedWallet';
import { AccountRetrievalError } from '@/services/model/errors';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { WalletRecord } from '@/services/model/types';
import { reportWalletChange } from './walletChanges';
import { withKeyToDelete } from './walletAccounts';
import { parseWallet, walletToText } from './walletText';

const WALLET_KEY = 'zun_wallet_metadata';

const runExclusive = taskQueue();

/**
 * Returns the stored wallet, or null if there is none. Rejects if it can't be read: with null, a new wallet would
 * replace the existing one.
 */
export async function readWallet(): Promise<WalletRecord | null> {
  const text = await withReadErrorContext(() => storage.getItem(WALLET_KEY));
  const parsed = text ? parseWallet(text) : undefined;
  if (parsed && !parsed.needsRepair && !parsed.wallet.keysToDelete) return parsed.wallet;
  return runExclusive(loadWallet);
}

/**
 * All changes of the wallet record run through this function, one after another. `change` gets the record as it is
 * stored now, and replaces it with `store`. It must not wait for another change, as that would be a deadlock.
 *
 * If there is no record or it has no accounts, the keys and the PIN of an earlier wallet may still be stored. They are
 * kept until a new wallet is written, as the record may only be missing temporarily. `store` deletes them first. A
 * change that writes keys or a PIN before it calls `store` must call `clearOldSecrets` before.
 */
export function changeWallet<T>(
  change: (
    wallet: WalletRecord | null,
    store: (wallet: WalletRecord) => Promise<void>,
    clearOldSecrets: () => Promise<void>,
  ) => Promise<T>,
): Promise<T> {
  return runExclusive(async () => {
    const wallet = await loadWallet();
    let accounts = wallet?.accounts ?? [];
    let clearing = accounts.length > 0 ? Promise.resolve() : undefined;
    const clearOldSecrets = () => (clearing ??= AccountSecureStorage.clearOrphanedSecrets());
    const store = async (changed: WalletRecord) => {
      await clearOldSecrets();
      await writeWallet(changed);
      reportWalletChange(accounts, changed.accounts);
      accounts = changed.accounts;
    };
    return change(wallet, store, clearOldSecrets);
  });
}

export function clearWallet(): Promise<void> {
  return runExclusive(async () => {
    // The copy of an earlier version is deleted first, as the next read would restore the wallet from it
    await secureStorage.deleteItem(WALLET_KEY);
    await deleteDamagedWallets();
    await storage.removeItem(WALLET_KEY);
  });
}

/**
 * Call this before new keys are stored: it marks them for deletion, so that they are deleted if the change is
 * interrupted before the record contains their accounts. Keys that are already stored are not marked.
 */
export async function markNewKeysForDeletion(
  wallet: WalletRecord | null,
  accountIds: readonly string[],
  store: (wallet: WalletRecord) => Promise<void>,
): Promise<void> {
  if (!wallet) return;
  let marked = wallet;
  for (const accountId of accountIds) {
    const hasKey =
      wallet.accounts.some(({ id }) => id === accountId) &&
      (await AccountSecureStorage.hasKey(accountId).catch(() => true));
    if (!hasKey) marked = withKeyToDelete(marked, accountId);
  }
  if (marked !== wallet) await store(marked);
}

/**
 * Deletes the keys that are marked in the record, unless an account needs them. Never rejects: keys that can't be
 * deleted stay marked, and the next read of the record tries again.
 */
export async function deleteMarkedKeys(wallet: WalletRecord): Promise<WalletRecord> {
  const { keysToDelete = [], ...withoutMarks } = wallet;
  const neededIds = new Set(wallet.accounts.filter(hasOwnKey).map(({ id }) => id));
  const failed: string[] = [];
  for (const accountId of keysToDelete) {
    if (neededIds.has(accountId)) continue;
    await AccountSecureStorage.deleteAccount(accountId).catch((error) => {
      console.warn('The key of a deleted account is still stored:', errorMessage(error));
      failed.push(accountId);
    });
  }
  if (failed.length > 0 && failed.length === keysToDelete.length) return wallet;
  const next = failed.length > 0 ? { ...withoutMarks, keysToDelete: failed } : withoutMarks;
  // If this fails, the next read tries again
  await writeWallet(next).catch((error) => console.warn('Failed to note deleted keys:', error));
  return next;
}

/** Reads the record and migrates those of earlier versions. Must run inside `runExclusive`. */
async function loadWallet(): Promise<WalletRecord | null> {
  const current = await withReadErrorContext(() => storage.getItem(WALLET_KEY));
  // Earlier versions kept the record in the secure store
  const text =
    current || (await withReadErrorContext(() => secureStorage.getItem(WALLET_KEY))) || current;
  if (text === null) return null; // an empty text is a damaged record, not a missing one

  const parsed = parseWallet(text);
  if (!parsed) return replaceDamagedWallet(text);
  if (parsed.needsRepair || !current) {
    // Loaded on demand: only old records need the word list and the curve's code
    const { storeKeysOfPhrases } = await import('./storedPhrases');
    await storeKeysOfPhrases(text, parsed.wallet);
    await writeWallet(parsed.wallet);
  }
  return parsed.wallet.keysToDelete ? deleteMarkedKeys(parsed.wallet) : parsed.wallet;
}

async function replaceDamagedWallet(text: string): Promise<WalletRecord | null> {
  console.error('The stored wallet record is damaged; its text is kept aside');
  await archiveDamagedWallet(text);
  const wallet = await rebuildWallet();
  if (wallet) await writeWallet(wallet);
  else await storage.removeItem(WALLET_KEY);
  return wallet;
}

async function writeWallet(wallet: WalletRecord): Promise<void> {
  await storage.setItem(WALLET_KEY, walletToText(wallet));
  await secureStorage.deleteItem(WALLET_KEY).catch(() => undefined);
}

async function withReadErrorContext<T>(read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (cause) {
    throw new AccountRetrievalError(`Could not read the wallet: ${errorMessage(cause)}`, {
      cause,
    });
  }
}
