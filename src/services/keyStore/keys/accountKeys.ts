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
import { KeyTextError, decryptKey, encryptKey } from './keyText';
import type { AccountSecretRecord } from '@/services/keyStore/records/records';

/** Only in turn, as it may create the installation key. */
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

/** The secret key of the record. One that still hangs on a password of an earlier version is converted. */
export async function decryptPrivateKey(
  record: AccountSecretRecord,
  pin?: string,
): Promise<Uint8Array> {
  const { secretKey, isOutdated } = await withErrorContext(
    'Failed to decrypt private key',
    () => openKey(record.encryptedPrivateKey, pin),
    AccountStorageError,
  );
  if (isOutdated) {
    await runExclusive(() => convert(record, secretKey)).catch((error) => {
      console.warn('Failed to convert an older private key:', errorMessage(error));
    });
  }
  return secretKey;
}

/** One that an earlier version tied to the PIN counts as closed until it has been released once. */
export async function opensWithoutPin(record: AccountSecretRecord): Promise<boolean> {
  try {
    (await decryptPrivateKey(record)).fill(0);
    return true;
  } catch (error) {
    if (findCause(error, KeyTextError)) return false;
    throw error;
  }
}

/**
 * Converts every key that only opens with this PIN, so that the PIN can be changed. Only in turn. A key
 * that doesn't open with it either has nothing to lose by the change.
 */
export async function releaseKeysFromPin(pin: string): Promise<void> {
  for (const accountId of await getAllAccountIds()) {
    const record = await readSecret(accountId);
    if (!record) continue;
    try {
      const { secretKey, isOutdated } = await openKey(record.encryptedPrivateKey, pin);
      try {
        if (isOutdated) await convert(record, secretKey);
      } finally {
        secretKey.fill(0);
      }
    } catch (error) {
      if (!(error instanceof KeyTextError)) throw error;
      console.warn('An unreadable private key is left as it is:', error.message);
    }
  }
}

async function openKey(
  keyText: string,
  pin?: string,
): Promise<{ secretKey: Uint8Array; isOutdated: boolean }> {
  let failure: unknown;
  const attempts: (() => Promise<Uint8Array | undefined>)[] = [
    readInstallationPassword,
    deviceBoundPassword,
  ];
  if (pin) attempts.push(() => pinBoundPassword(pin));
  for (const getPassword of attempts) {
    const password = await getPassword();
    if (!password) continue;
    try {
      const secretKey = await decryptKey(keyText, password);
      return { secretKey, isOutdated: getPassword !== readInstallationPassword };
    } catch (error) {
      if (!(error instanceof KeyTextError)) throw error;
      failure = error;
    } finally {
      password.fill(0);
    }
  }
  throw failure;
}

async function convert(record: AccountSecretRecord, secretKey: Uint8Array): Promise<void> {
  const stored = await readSecret(record.accountId);
  // Meanwhile the account may have been deleted or got another key
  if (stored?.encryptedPrivateKey !== record.encryptedPrivateKey) return;
  await writeSecret({ ...stored, encryptedPrivateKey: await encryptPrivateKey(secretKey) });
}
