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
 * Whether the wallet opens with the security setup while it has no PIN: if it has keys, or was just restored. A wallet
 * of watched accounts needs no PIN.
 */
export async function needsPin(wallet: WalletRecord): Promise<boolean> {
  return wallet.isPinToBeSet || wallet.accounts.some(hasOwnKey) || (await hasUnlistedKeys(wallet));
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
  return changeWallet(async (wallet, store, clearOldSecrets) => {
    if (wallet && (await AccountSecureStorage.hasPin()) && (await hasProtectedKeys(wallet))) {
      throw new AuthenticationRequiredError(
        'This phone already has a wallet with a PIN. Restart the app to open it.',
      );
    }
    await clearOldSecrets();
    await AccountSecureStorage.storePin(pin);
    if (!wallet?.isPinToBeSet) return;
    // The new PIN is valid now, so an error must not be reported as a failure
    await store({ ...wallet, isPinToBeSet: undefined }).catch((error) =>
      console.warn('Failed to note that the PIN is set:', error),
    );
  });
}

async function hasProtectedKeys(wallet: WalletRecord): Promise<boolean> {
  const isProtected = wallet.accounts.some(hasOwnKey) && wallet.id !== restoredWalletId;
  return isProtected || hasUnlistedKeys(wallet);
}

/** Whether keys are stored that the record doesn't list. They may still have to be deleted. */
async function hasUnlistedKeys(wallet: WalletRecord): Promise<boolean> {
  const listed = wallet.accounts.filter(hasOwnKey).map(({ id }) => id);
  for (const accountId of await AccountSecureStorage.getAllAccountIds()) {
    if (listed.includes(accountId)) continue;
    if (await AccountSecureStorage.readSecret(accountId)) return true;
  }
  return false;
}
