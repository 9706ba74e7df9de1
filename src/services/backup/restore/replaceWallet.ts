import { allowNewPin } from '@/services/accounts/pinSetup';
import { deleteDamagedWallets } from '@/services/accounts/record/damagedWallet';
import { generateAccountId } from '@/services/accounts/record/newRecords';
import {
  markNewKeysForDeletion,
  changeWallet,
  clearWallet,
  deleteMarkedKeys,
} from '@/services/accounts/record/walletRecord';
import { getDefaultWalletSettings } from '@/services/accounts/record/walletSettings';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { ownAccount } from '@/services/model/ownAccount';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { joinAccountsHere } from './keysHere';
import type { RestoredAccount } from './readAccounts';

export interface ReplacedWallet {
  accounts: AccountRecord[];
  /** Those whose keys the backup did not have, but this phone. */
  keptKeys: AccountRecord[];
}

/**
 * Puts these accounts in the place of the wallet: first their keys beside the old ones, then the record in one
 * write, and only then the old keys go, but for those that no restored account could do without. Whichever record
 * is stored names the other's keys as ones to delete, so an app that ends anywhere starts with one whole wallet.
 * The PIN is not touched.
 *
 * Rejects only while the old wallet is still there.
 */
export async function replaceWallet(restored: RestoredAccount[]): Promise<ReplacedWallet> {
  let keptIds: string[] = [];
  const wallet = await changeWallet(async (old, store, clearOldSecrets) => {
    const joined = await joinAccountsHere(restored, old);
    keptIds = joined.keptIds;
    const accounts = joined.accounts.map((account) => withFreeId(account, old));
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

    const next = { ...walletOf(accounts, old), keysToDelete: [...oldKeys] };
    await store(next);
    return deleteMarkedKeys(next);
  });

  const keptKeys = wallet.accounts.filter(({ id }) => keptIds.includes(id));
  // Anybody can write a backup: a key that it did not bring stays behind its PIN
  if (keptKeys.length === 0) allowNewPin(wallet);
  AccountSecureStorage.clearPrivateKeyCache();
  const isNothing = wallet.accounts.length === 0 && !wallet.keysToDelete;
  await (isNothing ? clearWallet() : deleteDamagedWallets()).catch((error) =>
    console.warn('Failed to tidy up after the restore:', error),
  );
  return { accounts: wallet.accounts, keptKeys };
}

/** Under the id of another address the new key would be written over an old one. */
function withFreeId(account: AccountRecord, old: WalletRecord | null): AccountRecord {
  const isTaken = old?.accounts.some(
    ({ id, address }) => id === account.id && address !== account.address,
  );
  return isTaken ? { ...account, id: generateAccountId() } : account;
}

function walletOf(accounts: AccountRecord[], old: WalletRecord | null): WalletRecord {
  const active = old?.accounts.find(({ id }) => id === old.activeAccountId);
  const stays = accounts.find(({ address }) => address === active?.address);
  const defaults = getDefaultWalletSettings();
  return {
    id: `wallet_${Date.now()}`,
    version: '2.0',
    createdAt: new Date().toISOString(),
    accounts,
    activeAccountId: (stays ?? accounts[0])?.id ?? '',
    settings: {
      ...defaults,
      requireBiometric: false,
      autoLock: 5,
      notifications: { ...defaults.notifications, priceAlerts: false },
    },
  };
}
