import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { secretKeyFromPhrase } from '@/services/keyStore/keyMaterial';
import { cleanMnemonic, validateMnemonic } from './keyConversions';
import { hasOwnKey, ownAccount } from '@/services/model/ownAccount';
import type { WalletRecord } from '@/services/model/types';

/**
 * Earlier versions stored recovery phrases in the wallet record. Before they are removed from it, this stores their
 * keys in the key store, as a phrase may be the only copy of its key.
 */
export async function storeKeysOfPhrases(text: string, wallet: WalletRecord): Promise<void> {
  const stored = JSON.parse(text) as { accounts: { mnemonic?: unknown }[] };
  for (const [i, account] of wallet.accounts.entries()) {
    const phrase = cleanMnemonic(String(stored.accounts[i]?.mnemonic ?? ''));
    if (!hasOwnKey(account) || !validateMnemonic(phrase)) continue;
    if (await AccountSecureStorage.readSecret(account.id)) continue;
    const secretKey = secretKeyFromPhrase(phrase);
    try {
      await AccountSecureStorage.storeAccount(ownAccount(account), secretKey);
    } finally {
      secretKey.fill(0);
    }
  }
}
