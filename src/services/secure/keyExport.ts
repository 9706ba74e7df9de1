import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountRecord } from '@/services/model/types';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { generateArc0300AccountExportUri } from '@/utils/uris/arc0300';

/**
 * What leaves the app takes the PIN or, without one, a finger or face of its own: that of a payment a moment
 * ago does not count, nor does this one for what comes next.
 */
async function askingAnew<T>(release: () => Promise<T>): Promise<T> {
  AccountSecureStorage.clearPrivateKeyCache();
  try {
    return await release();
  } finally {
    AccountSecureStorage.clearPrivateKeyCache();
  }
}

/** The account's key as the text of a code, for another phone to read. */
export const exportKey = (
  { id, label }: Pick<AccountRecord, 'id' | 'label'>,
  pin?: string,
): Promise<string> =>
  askingAnew(async () => {
    const secretKey = await AccountSecureStorage.getPrivateKey(id, pin);
    try {
      if (secretKey.length === 0)
        throw new Error('Could not retrieve private key for this account');
      return generateArc0300AccountExportUri({ privateKeyBytes: secretKey, name: label });
    } finally {
      secretKey.fill(0);
    }
  });

/** The account's 25 words, for a person to read. */
export const exportPhrase = (address: string, pin?: string): Promise<string> =>
  askingAnew(() => SecureKeyManager.getMnemonic(address, pin));
