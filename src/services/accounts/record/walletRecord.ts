import { secureStorage, storage } from '@/platform/adapters';
import { errorMessage } from '@/utils/errors/errorMessage';
import { taskQueue } from '@/utils/async/taskQueue';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { forgetDamagedWallets, keepDamagedWallet, rebuildWallet } from './damagedWallet';
import { AccountRetrievalError } from '@/services/model/errors';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { WalletRecord } from '@/services/model/types';
import { reportWalletChange } from './walletChanges';
import { givingUpKey } from './walletAccounts';
import { parseWallet, walletToText } from './walletText';

const WALLET_KEY = 'zun_wallet_metadata';

const runExclusive = taskQueue();

/**
 * The stored wallet, or null when there is none. Rejects when it could not be read, which must never
 * pass for "none": a new wallet would be written over the old one.
 */
export async function readWallet(): Promise<WalletRecord | null> {
  const text = await reading(() => storage.getItem(WALLET_KEY));
  const parsed = text ? parseWallet(text) : undefined;
  if (parsed && !parsed.needsRepair && !parsed.wallet.keysToDelete) return parsed.wallet;
  return runExclusive(loadWallet);
}

/**
 * Every change of the wallet record goes through here: one after another, each on the record as it is
 * stored then. `store` replaces the record. A change must not start another one and wait for it.
 *
 * Without a record, or with one whose last account was deleted, the keys and the PIN of an earlier wallet may
 * still be stored. They stay until the first write of a new one, as a missing record may come back: `store`
 * destroys them first, and a change that writes anything else before the record calls `makeRoom`.
 */
export function changeWallet<T>(
  change: (
    wallet: WalletRecord | null,
    store: (wallet: WalletRecord) => Promise<void>,
    makeRoom: () => Promise<void>,
  ) => Promise<T>,
): Promise<T> {
  return runExclusive(async () => {
    const wallet = await loadWallet();
    let accounts = wallet?.accounts ?? [];
    let room = accounts.length > 0 ? Promise.resolve() : undefined;
    const makeRoom = () => (room ??= AccountSecureStorage.clearOrphanedSecrets());
    const store = async (changed: WalletRecord) => {
      await makeRoom();
      await writeWallet(changed);
      reportWalletChange(accounts, changed.accounts);
      accounts = changed.accounts;
    };
    return change(wallet, store, makeRoom);
  });
}

export function clearWallet(): Promise<void> {
  return runExclusive(async () => {
    // The older copy goes first: were it left alone, the next read would bring the wallet back
    await secureStorage.deleteItem(WALLET_KEY);
    await forgetDamagedWallets();
    await storage.removeItem(WALLET_KEY);
  });
}

/**
 * Notes the keys that are about to be stored as ones to delete: until a record needs them, an interrupted change leaves
 * none behind. Those that are here already are not new, though a record of an earlier version may not know of them.
 */
export async function announceKeys(
  wallet: WalletRecord | null,
  accountIds: readonly string[],
  store: (wallet: WalletRecord) => Promise<void>,
): Promise<void> {
  if (!wallet) return;
  let noted = wallet;
  for (const accountId of accountIds) {
    const isHere =
      wallet.accounts.some(({ id }) => id === accountId) &&
      (await AccountSecureStorage.hasKey(accountId).catch(() => true));
    if (!isHere) noted = givingUpKey(noted, accountId);
  }
  if (noted !== wallet) await store(noted);
}

/**
 * Deletes the keys that the wallet has given up. They are noted in the record, by the same write that made
 * them needless. Never fails: what could not be deleted stays noted, and every read of the record tries again.
 */
export async function deleteGivenUpKeys(wallet: WalletRecord): Promise<WalletRecord> {
  const { keysToDelete = [], ...cleaned } = wallet;
  const needed = new Set(wallet.accounts.filter(hasOwnKey).map(({ id }) => id));
  const left: string[] = [];
  for (const accountId of keysToDelete) {
    if (needed.has(accountId)) continue;
    await AccountSecureStorage.deleteAccount(accountId).catch((error) => {
      console.warn('The key of a deleted account is still stored:', errorMessage(error));
      left.push(accountId);
    });
  }
  if (left.length > 0 && left.length === keysToDelete.length) return wallet;
  const next = left.length > 0 ? { ...cleaned, keysToDelete: left } : cleaned;
  // Should the note stay, the next read finds nothing to delete and removes it
  await writeWallet(next).catch((error) => console.warn('Failed to note deleted keys:', error));
  return next;
}

/** Reads the record and brings older forms up to date. Only within the queue. */
async function loadWallet(): Promise<WalletRecord | null> {
  const current = await reading(() => storage.getItem(WALLET_KEY));
  // Earlier versions kept the record in the secure store
  const text = current || (await reading(() => secureStorage.getItem(WALLET_KEY))) || current;
  if (text === null) return null; // an empty one is damaged, and its keys are no leftovers

  const parsed = parseWallet(text);
  if (!parsed) return replaceDamagedWallet(text);
  if (parsed.needsRepair || !current) {
    // Only old records get here: other starts need neither the curve nor the word list
    const { keepKeysOfPhrases } = await import('./storedPhrases');
    await keepKeysOfPhrases(text, parsed.wallet);
    await writeWallet(parsed.wallet);
  }
  return parsed.wallet.keysToDelete ? deleteGivenUpKeys(parsed.wallet) : parsed.wallet;
}

async function replaceDamagedWallet(text: string): Promise<WalletRecord | null> {
  console.error('The stored wallet record is damaged; its text is kept aside');
  await keepDamagedWallet(text);
  const wallet = await rebuildWallet();
  if (wallet) await writeWallet(wallet);
  else await storage.removeItem(WALLET_KEY);
  return wallet;
}

async function writeWallet(wallet: WalletRecord): Promise<void> {
  await storage.setItem(WALLET_KEY, walletToText(wallet));
  await secureStorage.deleteItem(WALLET_KEY).catch(() => undefined);
}

async function reading<T>(read: () => Promise<T>): Promise<T> {
  try {
    return await read();
  } catch (cause) {
    throw new AccountRetrievalError(`Could not read the wallet: ${errorMessage(cause)}`, {
      cause,
    });
  }
}
