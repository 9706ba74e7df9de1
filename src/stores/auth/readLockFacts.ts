import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { PinTimeout } from '@/services/keyStore/records/records';
import { hasEnrolledBiometric } from './hasEnrolledBiometric';

export interface LockFacts {
  hasAccounts: boolean;
  hasPin: boolean;
  biometricEnabled: boolean;
  timeoutMinutes: PinTimeout;
}

/**
 * What decides whether the app is locked. Rejects when the wallet or the PIN could not be read.
 *
 * A PIN without any wallet is abandoned: iOS keeps it when the app is deleted, and a fresh installation must
 * not ask for it. It is dropped only while the app is starting, as a first set-up stores the PIN before the
 * wallet; that is asked when everything is read, which may take a while.
 */
export async function readLockFacts(isStarting: () => boolean): Promise<LockFacts> {
  const [wallet, storedPin, canUseBiometrics, wantsBiometrics, timeoutMinutes] = await Promise.all([
    MultiAccountWalletService.getCurrentWallet(),
    AccountSecureStorage.hasPin(),
    hasEnrolledBiometric(),
    AccountSecureStorage.isBiometricEnabled(),
    AccountSecureStorage.getPinTimeout(),
  ]);
  const isAbandoned = storedPin && !wallet && isStarting();
  if (isAbandoned) await AccountSecureStorage.removePin();
  return {
    hasAccounts: wallet !== null && wallet.accounts.length > 0,
    hasPin: storedPin && !isAbandoned,
    biometricEnabled: wantsBiometrics && canUseBiometrics,
    timeoutMinutes,
  };
}
