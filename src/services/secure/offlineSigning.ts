import type { Transaction } from 'algosdk';

import { ownAccount } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { describeMissingKey } from './signers';

/**
 * Signs with the key of this address, without a network connection. The request from the other phone already names the
 * key, so it isn't checked whether an account is rekeyed.
 */
export async function signOffline(
  transaction: Transaction,
  keyAddress: string,
  pin?: string,
): Promise<Uint8Array> {
  const accounts = (await readWallet())?.accounts ?? [];
  const account = accounts.find(
    (candidate) =>
      candidate.address === keyAddress && ownAccount(candidate).type === AccountType.STANDARD,
  );
  if (!account) throw new Error(`No signing key found for address: ${keyAddress}`);
  const missing = await describeMissingKey(account);
  if (missing) throw new Error(missing);
  const secretKey = await AccountSecureStorage.getPrivateKey(account.id, pin);
  try {
    return transaction.signTxn(secretKey);
  } finally {
    secretKey.fill(0);
  }
}
