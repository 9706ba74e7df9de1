import { findCause } from '@/utils/errors/errorCauses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { AccountStorageError } from '@/services/model/errors';
import { getAllAccountIds } from '@/services/keyStore/records/accountList';
import { readSecret, writeSecret } from '@/services/keyStore/records/accountStore';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { runExclusive } from '@/services/keyStore/storeQueue';
import {
  deviceBoundPassword,
  getOrCreateInstallationPassword,
  pinBoundPassword,
  readInstallationPassword,
} from './keyPasswords';
import { KeyDecryptionError, decryptKey, encryptKey } from './encryptedKey';
import type { AccountSecretRecord } from '@/services/keyStore/records/records';

/** Must run inside the store queue, as it may create the installation password. */
export function encryptPrivateKey(secretKey: Uint8Array): Promise<string> {
  return withErrorContext(
    'Failed to encrypt private key',
    async () => {
      const password = await getOrCreateInstallationPassword();
      try {
        return await encryptKey(secretKey, password);
      } finally {
        password.fill(0);
      }
    },
    AccountStorageError,
  );
}

/** Returns the secret key. A key that an earlier version encrypted with another password is stored again. */
export async function decryptPrivateKey(
  record: AccountSecretRecord,
  pin?: string,
): Promise<Uint8Array> {
  const { secretKey, isLegacy } = await withErrorContext(
    'Failed to decrypt private key',
    () => decryptWithAnyPassword(record.encryptedPrivateKey, pin),
    AccountStorageError,
  );
  if (isLegacy) {
    await runExclusive(() => reencryptKey(record, secretKey)).catch((error) => {
      console.warn('Failed to convert an older private key:', errorMessage(error));
    });
  }
  return secretKey;
}

/** False for keys that an earlier version encrypted with the PIN, until they have been decrypted with it once. */
export async function canDecryptWithoutPin(record: AccountSecretRecord): Promise<boolean> {
  try {
    (await decryptPrivateKey(record)).fill(0);
    return true;
  } catch (error) {
    if (findCause(error, KeyDecryptionError)) return false;
    throw error;
  }
}

/**
 * Re-encrypts all keys that can only be decrypted with this PIN, so that the PIN can be changed. Must run inside the
 * store queue. Skips damaged keys, which no PIN can decrypt.
 */
export async function reencryptPinBoundKeys(pin: string): Promise<void> {
  for (const accountId of await getAllAccountIds()) {
    const record = await readSecret(accountId);
    if (!record) continue;
    try {
      const { secretKey, isLegacy } = await decryptWithAnyPassword(record.encryptedPrivateKey, pin);
      try {
        if (isLegacy) await reencryptKey(record, secretKey);
      } finally {
        secretKey.fill(0);
      }
    } catch (error) {
      if (!(error instanceof KeyDecryptionError)) throw error;
      console.warn('An unreadable private key is left as it is:', error.message);
    }
  }
}

async function decryptWithAnyPassword(
  encryptedKey: string,
  pin?: string,
): Promise<{ secretKey: Uint8Array; isLegacy: boolean }> {
  let failure: unknown;
  const passwordReaders: (() => Promise<Uint8Array | undefined>)[] = [
    readInstallationPassword,
    deviceBoundPassword,
  ];
  if (pin) passwordReaders.push(() => pinBoundPassword(pin));
  for (const getPassword of passwordReaders) {
    const password = await getPassword();
    if (!password) continue;
    try {
      const secretKey = await decryptKey(encryptedKey, password);
      return { secretKey, isLegacy: getPassword !== readInstallationPassword };
    } catch (error) {
      if (!(error instanceof KeyDecryptionError)) throw error;
      failure = error;
    } finally {
      password.fill(0);
    }
  }
  throw failure;
}

async function reencryptKey(record: AccountSecretRecord, secretKey: Uint8Array): Promise<void> {
  const stored = await readSecret(record.accountId);
  // The account may have been deleted or got another key in the meantime
  if (stored?.encryptedPrivateKey !== record.encryptedPrivateKey) return;
  await writeSecret({ ...stored, encryptedPrivateKey: await encryptPrivateKey(secretKey) });
}
