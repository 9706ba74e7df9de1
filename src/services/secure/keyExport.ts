import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountRecord } from '@/services/model/types';
import { SecureKeyManager } from './SecureKeyManager';
import { generateArc0300AccountExportUri } from '@/utils/uris/arc0300';

/**
 * Every export of a key needs its own authorisation by PIN or biometrics. It can't use a key that was cached for a
 * payment, and a payment can't use the key that was cached for an export.
 */
async function withoutKeyCache<T>(release: () => Promise<T>): Promise<T> {
  AccountSecureStorage.clearPrivateKeyCache();
  try {
    return await release();
  } finally {
    AccountSecureStorage.clearPrivateKeyCache();
  }
}

/** Returns the account's key as the text of a QR code, which another phone can import. */
export const exportKey = (
  { id, label }: Pick<AccountRecord, 'id' | 'label'>,
  pin?: string,
): Promise<string> =>
  withoutKeyCache(async () => {
    const secretKey = await AccountSecureStorage.getPrivateKey(id, pin);
    try {
      if (secretKey.length === 0)
        throw new Error('Could not retrieve private key for this account');
      return generateArc0300AccountExportUri({ privateKeyBytes: secretKey, name: label });
    } finally {
      secretKey.fill(0);
    }
  });

/** Returns the account's recovery phrase, to be shown to the user. */
export const exportPhrase = (address: string, pin?: string): Promise<string> =>
  withoutKeyCache(() => SecureKeyManager.getMnemonic(address, pin));
