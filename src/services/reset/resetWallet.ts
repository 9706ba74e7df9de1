import { secureStorage, storage } from '@/platform/adapters';
import { files } from '@/platform/files/files';
import { appStorage } from '@/platform/storage/appStorage';
import { clearPictureCache } from '@/platform/pictures/pictureCache';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AvatarCacheService } from '@/services/avatars/AvatarCacheService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { deleteMessages, getMessageOwners } from '@/services/messaging/storage/messageStorage';
import { SENDING_LOG_KEYS } from '@/services/transactions/check/sendingLog';
import { journal } from '@/services/transactions/send/journal';
import { settings } from '@/services/preferences/settings';
import { connectionKeys } from '@/services/walletconnect/connectionKeys';
import { runCleanups } from './cleanups';

/**
 * Deletes the wallet with everything that was known through it; the user's preferences stay. The PIN goes
 * last: an app that ends half-way stays locked, and the reset can be started again.
 */
export async function resetWallet(): Promise<void> {
  await runCleanups();
  await forgetMessages();
  await forgetAppData();
  await forgetPictures();
  await forgetBackupFiles();
  const accountIds = await AccountSecureStorage.getAllAccountIds().catch(() => []);
  for (const accountId of accountIds) await AccountSecureStorage.deleteAccount(accountId);
  await MultiAccountWalletService.clearAllWallets();
  for (const key of SENDING_LOG_KEYS) await secureStorage.deleteItem(key);
  await journal.clear();
  await storage.multiRemove(await storage.getAllKeys()); // what was sent, and to whom
  await AccountSecureStorage.clearAll();
}

/** With their keys, and before whatever tells whose there are: a damaged wallet may have lost accounts. */
async function forgetMessages(): Promise<void> {
  const wallet = await MultiAccountWalletService.getCurrentWallet().catch(() => null);
  const owners = await getMessageOwners();
  for (const { address } of wallet?.accounts ?? []) owners.add(address);
  for (const owner of owners) await deleteMessages(owner);
}

/** The faces of friends and the NFTs once held. They are no reason to keep the rest. */
async function forgetPictures(): Promise<void> {
  await AvatarCacheService.getInstance().clearCache();
  await clearPictureCache().catch((error) => console.warn('Failed to delete pictures:', error));
}

/** One that was made and left behind, or the copy of one that was picked, holds every recovery phrase. */
async function forgetBackupFiles(): Promise<void> {
  for (const folder of ['backups', 'DocumentPicker']) {
    await files
      .deleteTemporary(folder, '')
      .catch((error) => console.warn('Failed to delete backup files:', error));
  }
}

/** What the user has chosen, and what belongs to this installation whoever's wallet is on it. */
function staysAfterReset(key: string): boolean {
  const chosen = Object.values(settings).find((setting) => setting.key === key);
  // Push rows that could not be deleted at the back end are a debt, paid later
  return chosen ? !chosen.deletedOnReset : /^@update\/|^@zun_wallet\/has_push_rows$/.test(key);
}

/** Friends, messages, balances, connections, and whatever else is known through the wallet. */
export async function forgetAppData(): Promise<void> {
  await connectionKeys.deleteAll(); // their names are among what goes next
  const keys = await appStorage.getAllKeys();
  await appStorage.multiRemove(keys.filter((key) => !staysAfterReset(key)));
}
