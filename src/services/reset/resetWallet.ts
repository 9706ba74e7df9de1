import { secureStorage, storage } from '@/platform/adapters';
import { files } from '@/platform/files/files';
import { generalStorage } from '@/platform/storage/generalStorage';
import { clearPictureCache } from '@/platform/pictures/pictureCache';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AvatarCacheService } from '@/services/avatars/AvatarCacheService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { deleteMessages, getMessageOwners } from '@/services/messaging/storage/messageStorage';
import { SENDING_LOG_KEYS } from '@/services/transactions/paymentLimits';
import { journal } from '@/services/transactions/send/journal/journal';
import { settings } from '@/services/preferences/settings';
import { connectionKeys } from '@/services/walletconnect/connectionKeys';
import { runCleanups } from './cleanups';

/**
 * Deletes the wallet and all data that belongs to it, but not the user's preferences. The PIN is deleted last: if the
 * app is killed before that, it stays locked, and the reset can be repeated.
 */
export async function resetWallet(): Promise<void> {
  await runCleanups();
  await deleteAllMessages();
  await deleteAppData();
  await deletePictures();
  await deleteBackupFiles();
  const accountIds = await AccountSecureStorage.getAllAccountIds().catch(() => []);
  for (const accountId of accountIds) await AccountSecureStorage.deleteAccount(accountId);
  await MultiAccountWalletService.clearAllWallets();
  for (const key of SENDING_LOG_KEYS) await secureStorage.deleteItem(key);
  await journal.clear();
  await storage.multiRemove(await storage.getAllKeys()); // includes the sent transactions
  await AccountSecureStorage.clearAll();
}

/**
 * Must run before the list of message owners is deleted: after a damage, the wallet record may not name all of them.
 */
async function deleteAllMessages(): Promise<void> {
  const wallet = await MultiAccountWalletService.getCurrentWallet().catch(() => null);
  const owners = await getMessageOwners();
  for (const { address } of wallet?.accounts ?? []) owners.add(address);
  for (const owner of owners) await deleteMessages(owner);
}

/** Deletes cached avatars and NFT pictures. If this fails, the reset continues. */
async function deletePictures(): Promise<void> {
  await AvatarCacheService.getInstance().clearCache();
  await clearPictureCache().catch((error) => console.warn('Failed to delete pictures:', error));
}

/** Created or picked backup files may still be in the temporary folders. They contain all recovery phrases. */
async function deleteBackupFiles(): Promise<void> {
  for (const folder of ['backups', 'DocumentPicker']) {
    await files
      .deleteTemporary(folder, '')
      .catch((error) => console.warn('Failed to delete backup files:', error));
  }
}

/** Preferences, and data that belongs to the installation instead of the wallet. */
function isKeptAfterReset(key: string): boolean {
  const knownSetting = Object.values(settings).find((setting) => setting.key === key);
  // The last key says that rows of the push service must still be deleted, which is tried again later
  return knownSetting
    ? !knownSetting.deletedOnReset
    : /^@update\/|^@zun_wallet\/has_push_rows$/.test(key);
}

/** Deletes friends, messages, balances, connections and all other app data that belongs to the wallet. */
export async function deleteAppData(): Promise<void> {
  await connectionKeys.deleteAll(); // first, as the names of these keys are deleted next
  const keys = await generalStorage.getAllKeys();
  await generalStorage.multiRemove(keys.filter((key) => !isKeptAfterReset(key)));
}
