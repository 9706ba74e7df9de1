import { storage } from '../../platform/adapters';
import { appStorage } from '../../platform/appStorage';
import { MultiAccountWalletService } from '../accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '../secure/AccountSecureStorage';
import { sayFarewell } from './farewells';
import { isPreference } from './preferences';

/**
 * Deletes the wallet with everything that was known through it; the user's preferences stay. The PIN goes
 * last: an app that ends half-way stays locked, and the reset can be started again.
 */
export async function resetWallet(): Promise<void> {
  await sayFarewell();
  await forgetAppData();
  const accountIds = await AccountSecureStorage.getAllAccountIds().catch(() => []);
  for (const accountId of accountIds) await AccountSecureStorage.deleteAccount(accountId);
  await MultiAccountWalletService.clearAllWallets();
  await storage.multiRemove(await storage.getAllKeys()); // what was sent, and to whom
  await AccountSecureStorage.clearAll();
}

/** Friends, messages, balances, connections, and whatever else isn't a preference. */
export async function forgetAppData(): Promise<void> {
  const keys = await appStorage.getAllKeys();
  await appStorage.multiRemove(keys.filter((key) => !isPreference(key)));
}
