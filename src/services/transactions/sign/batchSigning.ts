import { bytesToBase64, type Transaction } from 'algosdk';

import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { expectRekeyings } from '@/services/network/node/rekeyInfo';
import { decodeBatch, networkOfTransaction } from '@/services/transactions/requestNetwork';
import type { WalletConnectParams, WalletConnectTransaction } from '@/services/transactions/types';
import { type SigningOptions, signTransactions } from './signing';

/**
 * Signs the account's own transactions of a batch, and submits nothing. Returns one Base64 text for each entry; entries
 * that others have to sign are returned unchanged.
 */
export async function signBatch(
  batch: WalletConnectParams,
  signing: SigningOptions,
): Promise<string[]> {
  const { transactions: entries, accountAddress } = batch;
  const results = entries.map(({ txn }) => txn);
  const own = decodeBatch(batch).flatMap((transaction, i) => {
    if (!transaction || !isOurs(entries[i]!, transaction, accountAddress)) return [];
    return { transaction, i, networkId: networkOfTransaction(transaction) ?? signing.networkId };
  });
  expectRekeyings(own.map(({ transaction }) => transaction));
  try {
    // The account may have different auth addresses on the two networks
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
 * Only transactions whose sender is the chosen account are signed. `signers` can exclude this account, but can't add
 * another account of the wallet. If the list is empty, the wallet must not sign.
 */
function isOurs(
  { signers, authAddr }: WalletConnectTransaction,
  { sender }: Transaction,
  accountAddress: string,
): boolean {
  if (sender.toString() !== accountAddress || signers?.length === 0) return false;
  const expected = signers?.[0] || accountAddress;
  // For a rekeyed account, `signers` may contain the auth address
  return expected === accountAddress || expected === authAddr;
}
