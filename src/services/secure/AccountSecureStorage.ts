import type { AccountRecord } from '../accounts/types';
import type { AccountMetadataRecord, AccountSecretRecord, PinTimeout } from './records';

const unfinished = (): never => {
  throw new Error('Key storage is not built yet');
};

/**
 * Keeps the secret keys of standard accounts, the PIN and the authentication settings.
 *
 * "Nothing stored" and "could not read" are different answers everywhere: a failed read rejects with an
 * `AccountRetrievalError`, it never reads as "no PIN", "wrong PIN" or "no key".
 */
export class AccountSecureStorage {
  /** Stores an account, with its 64-byte secret key if it has one. The caller keeps and wipes its key bytes. */
  static async storeAccount(account: AccountRecord, secretKey?: Uint8Array): Promise<void> {
    unfinished();
  }

  /** The account's still encrypted key, or null when none is stored. Asks for no authentication. */
  static async readSecret(accountId: string): Promise<AccountSecretRecord | null> {
    return unfinished();
  }

  static async readMetadata(accountId: string): Promise<AccountMetadataRecord | null> {
    return unfinished();
  }

  static async getAllAccountIds(): Promise<string[]> {
    return unfinished();
  }

  static async deleteAccount(accountId: string): Promise<void> {
    unfinished();
  }

  /** Deletes every stored account, the PIN, the authentication settings and the installation key. */
  static async clearAll(): Promise<void> {
    unfinished();
  }

  /**
   * Releases an account's 64-byte secret key after checking the PIN or, without one, a biometric prompt.
   * The caller owns the bytes and wipes them after use.
   */
  static async getPrivateKey(accountId: string, pin?: string): Promise<Uint8Array> {
    return unfinished();
  }

  static clearPrivateKeyCache(): void {
    unfinished();
  }

  /** Whether a PIN is set. Rejects when the store could not be read: never take that for "no PIN". */
  static async hasPin(): Promise<boolean> {
    return unfinished();
  }

  /** Whether this is the PIN. Rejects when the stored PIN could not be read: that is no wrong attempt. */
  static async verifyPin(pin: string): Promise<boolean> {
    return unfinished();
  }

  static async storePin(pin: string): Promise<void> {
    unfinished();
  }

  static async changePin(currentPin: string, newPin: string): Promise<void> {
    unfinished();
  }

  static async isBiometricEnabled(): Promise<boolean> {
    return unfinished();
  }

  static async setBiometricEnabled(enabled: boolean): Promise<void> {
    unfinished();
  }

  static async getPinTimeout(): Promise<PinTimeout> {
    return unfinished();
  }

  static async setPinTimeout(timeout: PinTimeout): Promise<void> {
    unfinished();
  }
}
