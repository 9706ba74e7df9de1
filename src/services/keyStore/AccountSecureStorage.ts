import type { AccountRecord } from '@/services/model/types';
import { AccountRetrievalError, AccountStorageError } from '@/services/model/errors';
import { addToAccountList, deleteAccountList, getAllAccountIds } from './records/accountList';
import {
  deleteRecords,
  deleteSecret,
  metadataOf,
  readMetadata,
  readSecret,
  writeMetadata,
  writeSecret,
} from './records/accountStore';
import {
  DEFAULT_PIN_TIMEOUT,
  deleteAuthSettings,
  readBiometricFlag,
  readPinTimeout,
  writeBiometricFlag,
  writePinTimeout,
} from './records/authSettings';
import { unlessStorageFull } from '@/utils/errors/StorageFull';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { runExclusive } from './storeQueue';
import { deletePasswords } from './keys/keyPasswords';
import { clearPrivateKeyCache, getPrivateKey, releaseWithBiometrics } from './keys/keyRelease';
import { isPin } from './pin/pin';
import {
  deletePin,
  hasPinOfEarlierRun,
  matchesStoredPin,
  readPinRecord,
  writeNewPin,
} from './pin/pinRecord';
import type { AccountMetadataRecord, AccountSecretRecord, PinTimeout } from './records/records';

/** Loaded on demand: the cipher computes tables while it loads, and the first screens decrypt no keys. */
const loadAccountKeys = () => import('./keys/accountKeys');

/**
 * Stores the secret keys of standard accounts, the PIN and the authentication settings.
 *
 * A failed read rejects. It is never reported as "no PIN", "wrong PIN" or "no key". The app may be killed between any
 * two writes: every key can then still be decrypted, with either the old or the new PIN.
 */
export class AccountSecureStorage {
  /** Stores an account, with its 64-byte secret key if it has one. The caller still has to wipe `secretKey`. */
  static storeAccount(account: AccountRecord, secretKey?: Uint8Array): Promise<void> {
    return runWithContext(AccountStorageError, 'Failed to store account', async () => {
      const authMethod = (await readPinRecord()) ? 'pin' : 'biometric';
      await addToAccountList(account.id); // first, so that the following records can always be found and deleted
      if (account.type === 'standard' && secretKey) {
        const { encryptPrivateKey } = await loadAccountKeys();
        const encryptedPrivateKey = await encryptPrivateKey(secretKey);
        await writeSecret({ accountId: account.id, encryptedPrivateKey, authMethod });
      } else {
        await deleteSecret(account.id);
      }
      await withErrorContext(
        'Failed to store account metadata',
        () => writeMetadata(metadataOf(account, authMethod)),
        AccountStorageError,
      );
    });
  }

  /** The account's encrypted key, or null if none is stored. Needs no authentication. */
  static readSecret(accountId: string): Promise<AccountSecretRecord | null> {
    return runExclusive(() => readSecret(accountId));
  }

  /** Whether a key is stored for the account. The wallet record can be wrong about this, e.g. after a restore. */
  static async hasKey(accountId: string): Promise<boolean> {
    return Boolean((await AccountSecureStorage.readSecret(accountId))?.encryptedPrivateKey);
  }

  /** Whether a key is stored and can be decrypted without the PIN. */
  static async hasUsableKey(accountId: string): Promise<boolean> {
    const record = await AccountSecureStorage.readSecret(accountId);
    return !!record && (await loadAccountKeys()).canDecryptWithoutPin(record);
  }

  static readMetadata(accountId: string): Promise<AccountMetadataRecord | null> {
    return runExclusive(() => readMetadata(accountId));
  }

  static getAllAccountIds(): Promise<string[]> {
    return runExclusive(getAllAccountIds);
  }

  static deleteAccount(accountId: string): Promise<void> {
    return runWithContext(AccountStorageError, 'Failed to delete account', () =>
      deleteRecords(accountId).finally(clearPrivateKeyCache),
    );
  }

  /** Deletes all stored accounts, the PIN, the authentication settings and the passwords that encrypt the keys. */
  static clearAll(): Promise<void> {
    return runClearing(async () => {
      await deleteAllKeys();
      await deletePinAndAuthSettings();
    });
  }

  /**
   * Deletes the keys and the PIN of an earlier wallet that no longer exists. A PIN that was set since the app started
   * belongs to the new wallet and is kept.
   */
  static clearOrphanedSecrets(): Promise<void> {
    return runClearing(async () => {
      await deleteAllKeys();
      if (await hasPinOfEarlierRun()) await deletePinAndAuthSettings();
    });
  }

  /**
   * Returns an account's 64-byte secret key after checking the PIN or, without one, after a biometric prompt. The
   * caller must wipe it after use.
   */
  static getPrivateKey(accountId: string, pin?: string): Promise<Uint8Array> {
    return getPrivateKey(accountId, pin);
  }

  /**
   * Shows a biometric prompt and caches the key for the signatures of the next minute. Rejects with an
   * `AuthenticationRequiredError` if the user isn't recognised.
   */
  static releaseWithBiometrics(accountId: string, prompt: string): Promise<void> {
    return releaseWithBiometrics(accountId, prompt);
  }

  static clearPrivateKeyCache(): void {
    clearPrivateKeyCache();
  }

  /** Whether a PIN is set. Rejects if the store can't be read; callers must not treat that as "no PIN". */
  static async hasPin(): Promise<boolean> {
    const record = await runWithContext(
      AccountRetrievalError,
      'Failed to read the PIN',
      readPinRecord,
    );
    return record !== null;
  }

  /** Whether a PIN is set that was already there when the app started. Rejects like `hasPin`. */
  static hasPinOfEarlierRun(): Promise<boolean> {
    return runWithContext(AccountRetrievalError, 'Failed to read the PIN', hasPinOfEarlierRun);
  }

  /** Whether this is the PIN. Rejects if it can't be checked, which doesn't count as a failed attempt. */
  static verifyPin(pin: string): Promise<boolean> {
    return runWithContext(AccountRetrievalError, 'Failed to verify PIN', () =>
      matchesStoredPin(pin),
    );
  }

  /** Replaces any stored PIN without asking for it. New wallets use `setUpPin`, which checks if that is allowed. */
  static storePin(pin: string): Promise<void> {
    return runWithContext(AccountStorageError, 'Failed to store PIN', async () => {
      if (!isPin(pin)) throw new Error('PIN must be 6 digits');
      await writeNewPin(pin);
      clearPrivateKeyCache();
    });
  }

  /** Deletes the PIN, but neither the keys nor the authentication settings. */
  static deletePin(): Promise<void> {
    return runWithContext(AccountStorageError, 'Failed to delete PIN', deletePin);
  }

  static changePin(currentPin: string, newPin: string): Promise<void> {
    return runWithContext(AccountStorageError, 'Failed to change PIN', async () => {
      if (!isPin(currentPin)) throw new Error('Current PIN must be 6 digits');
      if (!isPin(newPin)) throw new Error('New PIN must be 6 digits');
      if (newPin === currentPin) throw new Error('New PIN must be different from current PIN');
      if (!(await matchesStoredPin(currentPin))) throw new Error('Current PIN is incorrect');
      const { reencryptPinBoundKeys } = await loadAccountKeys();
      await reencryptPinBoundKeys(currentPin);
      await writeNewPin(newPin);
      clearPrivateKeyCache(); // its entries can be read with the old PIN
    });
  }

  /** Also false if the setting can't be read, as the PIN always works. */
  static isBiometricEnabled(): Promise<boolean> {
    return runExclusive(readBiometricFlag).catch(() => false);
  }

  static setBiometricEnabled(enabled: boolean): Promise<void> {
    return runExclusive(() =>
      replaceError('Failed to store biometric setting', () => writeBiometricFlag(enabled)),
    );
  }

  /** Returns the default if the setting can't be read. */
  static getPinTimeout(): Promise<PinTimeout> {
    return runExclusive(readPinTimeout).catch(() => DEFAULT_PIN_TIMEOUT);
  }

  static setPinTimeout(timeout: PinTimeout): Promise<void> {
    return runExclusive(() =>
      replaceError('Failed to store PIN timeout setting', () => writePinTimeout(timeout)),
    );
  }
}

function runClearing(work: () => Promise<void>): Promise<void> {
  clearPrivateKeyCache();
  return runExclusive(() => replaceError('Failed to clear all secure storage', work));
}

async function deleteAllKeys(): Promise<void> {
  // Keys that a damaged list doesn't name remain stored, but can't be decrypted without the passwords
  const accountIds = await getAllAccountIds().catch(() => []);
  for (const accountId of accountIds) await deleteRecords(accountId);
  await deleteAccountList();
  await deletePasswords();
}

/** Call this after all keys are deleted: the PIN protects the remaining ones until then. */
async function deletePinAndAuthSettings(): Promise<void> {
  await deleteAuthSettings();
  await deletePin();
}

function runWithContext<T>(
  Failure: typeof AccountStorageError,
  failure: string,
  work: () => Promise<T>,
) {
  return runExclusive(() => withErrorContext(failure, work, Failure));
}

/** Rethrows every error with this message, without that of its cause. Only a full storage is named. */
async function replaceError(message: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (cause) {
    throw new AccountStorageError(unlessStorageFull(cause, message), { cause });
  }
}
