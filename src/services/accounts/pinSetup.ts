import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { AuthenticationRequiredError } from '@/services/model/errors';
import { hasOwnKey } from '@/services/model/ownAccount';
import type { WalletRecord } from '@/services/model/types';
import { changeWallet } from './record/walletRecord';

let restoredWalletId: string | undefined;

/**
 * Whether the wallet has a PIN. One from an earlier run that has no accounts is abandoned and does not count:
 * whoever starts anew may not know it, and iOS keeps it even when the app is deleted. It is left where it is all
 * the same, since the record may only be missing for now.
 */
export async function isPinInForce(wallet: WalletRecord | null): Promise<boolean> {
  if (!(await AccountSecureStorage.hasPin())) return false;
  return Boolean(wallet?.accounts.length) || !(await AccountSecureStorage.hasPinOfEarlierRun());
}

/** Whoever brought every key of this wallet in a backup may choose its PIN, until the app ends. */
export function allowNewPin(wallet: WalletRecord): void {
  restoredWalletId = wallet.id;
}

/** Sets a PIN without asking for the one before. Refuses when that one guards a key. */
export function setUpPin(pin: string): Promise<void> {
  return changeWallet(async (wallet, _store, makeRoom) => {
    if (wallet && (await AccountSecureStorage.hasPin()) && (await guardsKeys(wallet))) {
      throw new AuthenticationRequiredError(
        'This phone already has a wallet with a PIN. Restart the app to open it.',
      );
    }
    await makeRoom();
    await AccountSecureStorage.storePin(pin);
  });
}

/** Keys that the record does not list count too: they may be waiting to be deleted. */
async function guardsKeys(wallet: WalletRecord): Promise<boolean> {
  const listed = wallet.accounts.filter(hasOwnKey).map(({ id }) => id);
  if (listed.length > 0 && wallet.id !== restoredWalletId) return true;
  for (const accountId of await AccountSecureStorage.getAllAccountIds()) {
    if (listed.includes(accountId)) continue;
    if (await AccountSecureStorage.readSecret(accountId)) return true;
  }
  return false;
}
