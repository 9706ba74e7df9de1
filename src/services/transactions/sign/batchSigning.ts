import { bytesToBase64, type Transaction } from 'algosdk';

import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { decodeBatch, networkOfTransaction } from '@/services/transactions/requestNetwork';
import type { WalletConnectParams, WalletConnectTransaction } from '@/services/transactions/types';
import { type Signing, signTransactions } from './signing';

/**
 * Signs what of a batch is the account's to sign and submits nothing. Gives one base64 text for each
 * entry; an entry that someone else signs comes back as it was.
 */
export async function signBatch(batch: WalletConnectParams, signing: Signing): Promise<string[]> {
  const { transactions: entries, accountAddress } = batch;
  const results = entries.map(({ txn }) => txn);
  const own = decodeBatch(batch).flatMap((transaction, i) => {
    if (!transaction || !isOurs(entries[i]!, transaction, accountAddress)) return [];
    return { transaction, i, networkId: networkOfTransaction(transaction) ?? signing.networkId };
  });
  try {
    // Another key may sign on the other network
    for (const networkId of new Set(own.map((entry) => entry.networkId))) {
      const here = own.filter((entry) => entry.networkId === networkId);
      const signer = networkId === signing.networkId ? signing.signer : undefined;
      const signed = await signTransactions(
        here.map(({ transaction }) => transaction),
        { ...signing, address: accountAddress, networkId, signer },
      );
      here.forEach(({ i }, k) => (results[i] = bytesToBase64(signed[k]!)));
    }
    return results;
  } finally {
    AccountSecureStorage.clearPrivateKeyCache();
  }
}

/**
 * Only what the chosen account sends is ever signed: `signers` can keep it from signing, and can't bring in
 * another account of the wallet. An empty list says that nobody here should sign.
 */
function isOurs(
  { signers, authAddr }: WalletConnectTransaction,
  { sender }: Transaction,
  accountAddress: string,
): boolean {
  if (sender.toString() !== accountAddress || signers?.length === 0) return false;
  const expected = signers?.[0] || accountAddress;
  // For a rekeyed account an application may name the address whose key signs
  return expected === accountAddress || expected === authAddr;
}
