import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import type { AccountRecord } from '@/services/model/types';
import { generateArc0300AccountExportUri } from '@/utils/uris/arc0300';

/**
 * The account's key as the text of a code, for another phone to read. It takes the PIN or, without one, a
 * finger or face of its own: that of a payment a moment ago does not count.
 */
export async function exportKey(
  { id, label }: Pick<AccountRecord, 'id' | 'label'>,
  pin?: string,
): Promise<string> {
  AccountSecureStorage.clearPrivateKeyCache();
  const secretKey = await AccountSecureStorage.getPrivateKey(id, pin);
  try {
    if (secretKey.length === 0) throw new Error('Could not retrieve private key for this account');
    return generateArc0300AccountExportUri({ privateKeyBytes: secretKey, name: label });
  } finally {
    secretKey.fill(0);
    AccountSecureStorage.clearPrivateKeyCache();
  }
}
