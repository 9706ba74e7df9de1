import { allowNewPin } from '@/services/accounts/pinSetup';
import { forgetDamagedWallets } from '@/services/accounts/record/damagedWallet';
import { generateAccountId } from '@/services/accounts/record/newRecords';
import { givingUpKey } from '@/services/accounts/record/walletAccounts';
import {
  changeWallet,
  clearWallet,
  deleteGivenUpKeys,
} from '@/services/accounts/record/walletRecord';
import { getDefaultWalletSettings } from '@/services/accounts/record/walletSettings';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { ownAccount } from '@/services/model/ownAccount';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import type { RestoredAccount } from './readAccounts';

/**
 * Puts these accounts in the place of the wallet: first their keys beside the old ones, then the record in one
 * write, and only then the old keys go. Whichever record is stored names the other's keys as ones to delete,
 * so an app that ends anywhere starts with one whole wallet. The PIN is not touched.
 *
 * Rejects only while the old wallet is still there.
 */
export async function replaceWallet(restored: RestoredAccount[]): Promise<void> {
  const wallet = await changeWallet(async (old, store, makeRoom) => {
    const accounts = restored.map(({ account }) => withFreeId(account, old));
    const newKeys = accounts.filter((_, i) => restored[i]!.secretKey).map(({ id }) => id);

    await makeRoom();
    const oldKeys = new Set([
      ...(old?.accounts.map(({ id }) => id) ?? []),
      ...(old?.keysToDelete ?? []),
      ...(await AccountSecureStorage.getAllAccountIds()),
    ]);
    if (old && newKeys.length > 0) await store(newKeys.reduce(givingUpKey, old));
    for (const [i, account] of accounts.entries()) {
      const { secretKey } = restored[i]!;
      if (secretKey) await AccountSecureStorage.storeAccount(ownAccount(account), secretKey);
    }

    const next = { ...walletOf(accounts), keysToDelete: [...oldKeys] };
    await store(next);
    // What is left stays noted in the record, and every read of it tries again
    return deleteGivenUpKeys(next).catch((error) => {
      console.warn('Keys of the replaced wallet are still stored:', error);
      return next;
    });
  });

  allowNewPin(wallet);
  AccountSecureStorage.clearPrivateKeyCache();
  const isNothing = wallet.accounts.length === 0 && !wallet.keysToDelete;
  await (isNothing ? clearWallet() : forgetDamagedWallets()).catch((error) =>
    console.warn('Failed to tidy up after the restore:', error),
  );
}

/** Under the id of another address the new key would be written over an old one. */
function withFreeId(account: AccountRecord, old: WalletRecord | null): AccountRecord {
  const isTaken = old?.accounts.some(
    ({ id, address }) => id === account.id && address !== account.address,
  );
  return isTaken ? { ...account, id: generateAccountId() } : account;
}

function walletOf(accounts: AccountRecord[]): WalletRecord {
  const defaults = getDefaultWalletSettings();
  return {
    id: `wallet_${Date.now()}`,
    version: '2.0',
    createdAt: new Date().toISOString(),
    accounts,
    activeAccountId: accounts[0]?.id ?? '',
    settings: {
      ...defaults,
      requireBiometric: false,
      autoLock: 5,
      notifications: { ...defaults.notifications, priceAlerts: false },
    },
  };
}
