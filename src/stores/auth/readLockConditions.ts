import { readWallet } from '@/services/accounts/record/walletRecord';
import { hasActivePin } from '@/services/accounts/pinSetup';
import { canAskForBiometrics } from '@/services/keyStore/biometrics';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { PinTimeout } from '@/services/keyStore/records/records';

export interface LockConditions {
  hasAccounts: boolean;
  hasPin: boolean;
  biometricEnabled: boolean;
  timeoutMinutes: PinTimeout;
}

/** Reads what decides whether the app locks. Rejects when the wallet or the PIN can't be read. */
export async function readLockConditions(): Promise<LockConditions> {
  const reading = readWallet();
  const [wallet, hasPin, biometricEnabled, timeoutMinutes] = await Promise.all([
    reading,
    reading.then(hasActivePin),
    canAskForBiometrics(),
    AccountSecureStorage.getPinTimeout(),
  ]);
  return {
    hasAccounts: wallet !== null && wallet.accounts.length > 0,
    hasPin,
    biometricEnabled,
    timeoutMinutes,
  };
}
