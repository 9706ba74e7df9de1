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
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { runExclusive } from './storeQueue';
import { deletePasswords } from './keys/keyPasswords';
import { clearPrivateKeyCache, getPrivateKey, releaseWithBiometrics } from './keys/keyRelease';
import { isPin } from './pin/pin';
import {
  deletePin,
  hasEarlierPin,
  matchesStoredPin,
  readPinRecord,
  writeNewPin,
} from './pin/pinRecord';
import type { AccountMetadataRecord, AccountSecretRecord, PinTimeout } from './records/records';

/** With the cipher, which works out its tables while it loads: the first screens open no key. */
const loadAccountKeys = () => import('./keys/accountKeys');

/**
 * Keeps the secret keys of standard accounts, the PIN and the authentication settings.
 *
 * "Nothing stored" and "could not read" are different answers: a failed read rejects, it never passes for
 * "no PIN", "wrong PIN" or "no key". Every change is a chain of writes after any of which the app may end:
 * each key then still opens, with the PIN from before or the one from after.
 */
export class AccountSecureStorage {
  /** Stores an account, with its 64-byte secret key if it has one. The caller keeps and wipes its key bytes. */
  static storeAccount(account: AccountRecord, secretKey?: Uint8Array): Promise<void> {
    return change(AccountStorageError, 'Failed to store account', async () => {
      const authMethod = (await readPinRecord()) ? 'pin' : 'biometric';
      await addToAccountList(account.id); // first, so that whatever follows can be found and deleted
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

  /** The account's still encrypted key, or null when none is stored. Asks for no authentication. */
  static readSecret(accountId: string): Promise<AccountSecretRecord | null> {
    return runExclusive(() => readSecret(accountId));
  }

  /** Whether a key is stored for the account. Its record can't tell: it may outlive the key, or not know of it. */
  static async hasKey(accountId: string): Promise<boolean> {
    return Boolean((await AccountSecureStorage.readSecret(accountId))?.encryptedPrivateKey);
  }

  /** Whether the stored key is one that can be used. It stays in here. */
  static async opensKey(accountId: string): Promise<boolean> {
    const record = await AccountSecureStorage.readSecret(accountId);
    return !!record && (await loadAccountKeys()).opensWithoutPin(record);
  }

  static readMetadata(accountId: string): Promise<AccountMetadataRecord | null> {
    return runExclusive(() => readMetadata(accountId));
  }

  static getAllAccountIds(): Promise<string[]> {
    return runExclusive(getAllAccountIds);
  }

  static deleteAccount(accountId: string): Promise<void> {
    return change(AccountStorageError, 'Failed to delete account', () =>
      deleteRecords(accountId).finally(clearPrivateKeyCache),
    );
  }

  /** Deletes every stored account, the PIN, the authentication settings and the passwords of the keys. */
  static clearAll(): Promise<void> {
    return clearing(async () => {
      await deleteAllKeys();
      await deleteGuards();
    });
  }

  /**
   * Deletes what a wallet that is gone has left here: its keys, and with them its PIN. A PIN that was set
   * since the app started is the next wallet's, and stays.
   */
  static clearLeftovers(): Promise<void> {
    return clearing(async () => {
      await deleteAllKeys();
      if (await hasEarlierPin()) await deleteGuards();
    });
  }

  /**
   * Releases an account's 64-byte secret key after checking the PIN or, without one, a biometric prompt.
   * The caller owns the bytes and wipes them after use.
   */
  static getPrivateKey(accountId: string, pin?: string): Promise<Uint8Array> {
    return getPrivateKey(accountId, pin);
  }

  /**
   * Asks for a finger or face, so that the key is ready for the signatures of the next minute. Rejects with
   * an `AuthenticationRequiredError` when the user does not pass.
   */
  static releaseWithBiometrics(accountId: string, prompt: string): Promise<void> {
    return releaseWithBiometrics(accountId, prompt);
  }

  static clearPrivateKeyCache(): void {
    clearPrivateKeyCache();
  }

  /** Whether a PIN is set. Rejects when the store could not be read: never take that for "no PIN". */
  static async hasPin(): Promise<boolean> {
    const record = await change(AccountRetrievalError, 'Failed to read the PIN', readPinRecord);
    return record !== null;
  }

  /** Whether a PIN is set that is older than this run of the app. Rejects as `hasPin` does. */
  static hasEarlierPin(): Promise<boolean> {
    return change(AccountRetrievalError, 'Failed to read the PIN', hasEarlierPin);
  }

  /** Whether this is the PIN. Rejects when it could not be checked: that is no wrong attempt. */
  static verifyPin(pin: string): Promise<boolean> {
    return change(AccountRetrievalError, 'Failed to verify PIN', () => matchesStoredPin(pin));
  }

  /** Replaces any PIN, unasked. A set-up goes through `setUpPin`, which knows when that is allowed. */
  static storePin(pin: string): Promise<void> {
    return change(AccountStorageError, 'Failed to store PIN', async () => {
      if (!isPin(pin)) throw new Error('PIN must be 6 digits');
      await writeNewPin(pin);
      clearPrivateKeyCache();
    });
  }

  static changePin(currentPin: string, newPin: string): Promise<void> {
    return change(AccountStorageError, 'Failed to change PIN', async () => {
      if (!isPin(currentPin)) throw new Error('Current PIN must be 6 digits');
      if (!isPin(newPin)) throw new Error('New PIN must be 6 digits');
      if (newPin === currentPin) throw new Error('New PIN must be different from current PIN');
      if (!(await matchesStoredPin(currentPin))) throw new Error('Current PIN is incorrect');
      const { releaseKeysFromPin } = await loadAccountKeys();
      await releaseKeysFromPin(currentPin);
      await writeNewPin(newPin);
      clearPrivateKeyCache(); // it still answers to the old PIN
    });
  }

  /** False also when the setting could not be read: the PIN always works. */
  static isBiometricEnabled(): Promise<boolean> {
    return runExclusive(readBiometricFlag).catch(() => false);
  }

  static setBiometricEnabled(enabled: boolean): Promise<void> {
    return runExclusive(() =>
      replaceFailure('Failed to store biometric setting', () => writeBiometricFlag(enabled)),
    );
  }

  /** The default also when the setting could not be read. */
  static getPinTimeout(): Promise<PinTimeout> {
    return runExclusive(readPinTimeout).catch(() => DEFAULT_PIN_TIMEOUT);
  }

  static setPinTimeout(timeout: PinTimeout): Promise<void> {
    return runExclusive(() =>
      replaceFailure('Failed to store PIN timeout setting', () => writePinTimeout(timeout)),
    );
  }
}

function clearing(work: () => Promise<void>): Promise<void> {
  clearPrivateKeyCache();
  return runExclusive(() => replaceFailure('Failed to clear all secure storage', work));
}

async function deleteAllKeys(): Promise<void> {
  // What an unreadable or lost list hides goes with the passwords: nothing else opens it
  const accountIds = await getAllAccountIds().catch(() => []);
  for (const accountId of accountIds) await deleteRecords(accountId);
  await deleteAccountList();
  await deletePasswords();
}

/** Only after the keys: until then the PIN guards what is left of them. */
async function deleteGuards(): Promise<void> {
  await deleteAuthSettings();
  await deletePin();
}

function change<T>(Failure: typeof AccountStorageError, failure: string, work: () => Promise<T>) {
  return runExclusive(() => withErrorContext(failure, work, Failure));
}

/** A failure becomes an error of this message, which names no inner failure. */
async function replaceFailure(message: string, work: () => Promise<void>): Promise<void> {
  try {
    await work();
  } catch (cause) {
    throw new AccountStorageError(message, { cause });
  }
}
