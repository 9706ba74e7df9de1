import { allowNewPin } from '@/services/accounts/pinSetup';
import { deleteDamagedWallets } from '@/services/accounts/record/damagedWallet';
import { generateAccountId } from '@/services/accounts/record/newRecords';
import {
  markNewKeysForDeletion,
  changeWallet,
  clearWallet,
  deleteMarkedKeys,
} from '@/services/accounts/record/walletRecord';
import { getRestoredWalletSettings } from '@/services/accounts/record/walletSettings';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { ownAccount } from '@/services/model/ownAccount';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { keepExistingKeys } from './existingKeys';
import type { AppMode } from '@/services/signer/types';
import type { RestoredAccount } from './readAccounts';

export interface ReplacedWallet {
  accounts: AccountRecord[];
  /** Accounts whose keys were only on this phone and not in the backup. */
  keptKeys: AccountRecord[];
}

/**
 * Replaces the wallet by the restored accounts. It stores the new keys first, then replaces the wallet record with one
 * write, and then deletes the old keys that no restored account needs. Each record marks the other one's keys for
 * deletion, so that the wallet is complete even if the app is killed in between. The PIN doesn't change.
 *
 * If this rejects, the old wallet still exists.
 */
export async function replaceWallet(
  restored: RestoredAccount[],
  restoredMode: AppMode,
): Promise<ReplacedWallet> {
  let keptIds: string[] = [];
  const wallet = await changeWallet(async (old, store, clearOldSecrets) => {
    const merged = await keepExistingKeys(restored, old);
    keptIds = merged.keptIds;
    const accounts = merged.accounts.map((account) => withUniqueId(account, old));
    const newKeys = accounts.filter((_, i) => restored[i]!.secretKey).map(({ id }) => id);

    await clearOldSecrets();
    const oldKeys = new Set([
      ...(old?.accounts.map(({ id }) => id) ?? []),
      ...(old?.keysToDelete ?? []),
      ...(await AccountSecureStorage.getAllAccountIds()),
    ]);
    await markNewKeysForDeletion(old, newKeys, store);
    for (const [i, account] of accounts.entries()) {
      const { secretKey } = restored[i]!;
      if (secretKey) await AccountSecureStorage.storeAccount(ownAccount(account), secretKey);
    }

    const next = {
      ...createWallet(accounts, old),
      keysToDelete: [...oldKeys],
      // In the same write as the accounts, so that they can't be opened without these
      isPinToBeSet: keptIds.length === 0,
      restoredMode,
    };
    await store(next);
    return deleteMarkedKeys(next);
  });

  const keptKeys = wallet.accounts.filter(({ id }) => keptIds.includes(id));
  // Keys that were already here stay protected by the PIN, as the backup may be from a stranger
  if (keptKeys.length === 0) allowNewPin(wallet);
  AccountSecureStorage.clearPrivateKeyCache();
  const isEmpty = wallet.accounts.length === 0 && !wallet.keysToDelete;
  await (isEmpty ? clearWallet() : deleteDamagedWallets()).catch((error) =>
    console.warn('Failed to tidy up after the restore:', error),
  );
  return { accounts: wallet.accounts, keptKeys };
}

/** If another account has the same id, the new key would overwrite the old one. */
function withUniqueId(account: AccountRecord, old: WalletRecord | null): AccountRecord {
  const isTaken = old?.accounts.some(
    ({ id, address }) => id === account.id && address !== account.address,
  );
  return isTaken ? { ...account, id: generateAccountId() } : account;
}

function createWallet(accounts: AccountRecord[], old: WalletRecord | null): WalletRecord {
  const active = old?.accounts.find(({ id }) => id === old.activeAccountId);
  const sameActive = accounts.find(({ address }) => address === active?.address);
  return {
    id: `wallet_${Date.now()}`,
    version: '2.0',
    createdAt: new Date().toISOString(),
    accounts,
    activeAccountId: (sameActive ?? accounts[0])?.id ?? '',
    settings: getRestoredWalletSettings(old?.settings),
  };
}
