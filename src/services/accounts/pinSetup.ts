import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthenticationRequiredError } from '@/services/model/errors';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { WalletRecord } from '@/services/model/types';
import { changeWallet } from './record/walletRecord';

let restoredWalletId: string | undefined;

/**
 * Whether the wallet has a PIN. A PIN from an earlier run without any accounts doesn't count, as a new user may not
 * know it: iOS keeps it even after the app was deleted. It stays stored, as the wallet record may only be missing
 * temporarily.
 */
export async function hasActivePin(wallet: WalletRecord | null): Promise<boolean> {
  if (!(await AccountSecureStorage.hasPin())) return false;
  return Boolean(wallet?.accounts.length) || !(await AccountSecureStorage.hasPinOfEarlierRun());
}

/**
 * Call this if all keys of the wallet came from a backup: until the app ends, the PIN may then be deleted or replaced.
 */
export function allowNewPin(wallet: WalletRecord): void {
  restoredWalletId = wallet.id;
}

/**
 * Call this after a restore, just before the app restarts: it then opens the security setup. A PIN that protects keys
 * which were not in the backup is kept, and the restarted app asks for it.
 */
export function deletePinOfReplacedWallet(): Promise<void> {
  return changeWallet(async (wallet) => {
    if (wallet && !(await hasProtectedKeys(wallet))) await AccountSecureStorage.deletePin();
  });
}

/** Sets a PIN without asking for the old one. Rejects if the old PIN protects a key. */
export function setUpPin(pin: string): Promise<void> {
  return changeWallet(async (wallet, _store, clearOldSecrets) => {
    if (wallet && (await AccountSecureStorage.hasPin()) && (await hasProtectedKeys(wallet))) {
      throw new AuthenticationRequiredError(
        'This phone already has a wallet with a PIN. Restart the app to open it.',
      );
    }
    await clearOldSecrets();
    await AccountSecureStorage.storePin(pin);
  });
}

/** Also checks stored keys that the record doesn't list, as they may still have to be deleted. */
async function hasProtectedKeys(wallet: WalletRecord): Promise<boolean> {
  const listed = wallet.accounts.filter(hasOwnKey).map(({ id }) => id);
  if (listed.length > 0 && wallet.id !== restoredWalletId) return true;
  for (const accountId of await AccountSecureStorage.getAllAccountIds()) {
    if (listed.includes(accountId)) continue;
    if (await AccountSecureStorage.readSecret(accountId)) return true;
  }
  return false;
}
