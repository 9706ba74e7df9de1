import { bytesToBase64, type Transaction } from 'algosdk';

import { toError } from '@/utils/errors/errorCauses';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecureKeyManager } from '@/services/secure/SecureKeyManager';
import { assertCurrent } from '@/services/transactions/cancellation';
import { sanitizeBLEError } from './ledgerErrors';
import { findLedgerSigner } from './ledgerSigner';
import {
  decodeBatch,
  networkOfRequest,
  networkOfTransaction,
} from '@/services/transactions/requestNetwork';
import type {
  SigningCallbacks,
  SigningRequest,
  WalletConnectParams,
  WalletConnectTransaction,
} from '@/services/transactions/types';

/**
 * Signs what of a batch is the account's to sign and submits nothing. Gives one base64 text for each
 * entry; an entry that someone else signs comes back as it was.
 */
export async function signBatch(
  request: SigningRequest,
  batch: WalletConnectParams,
  callbacks: SigningCallbacks,
): Promise<string[]> {
  const { transactions: entries, accountAddress } = batch;
  const transactions = decodeBatch(batch);
  const networkId = networkOfRequest(request);
  const signer = await findLedgerSigner(accountAddress, networkId);
  const onLedger = signer ? callbacks : undefined;
  const total = entries.length;
  const signed: string[] = [];
  try {
    for (const [i, entry] of entries.entries()) {
      const index = i + 1;
      const transaction = transactions[i];
      assertCurrent(callbacks);
      onLedger?.onLedgerPrompt?.({ index, total });
      if (transaction && isOurs(entry, transaction, accountAddress)) {
        const bytes = await SecureKeyManager.signTransaction(
          transaction,
          accountAddress,
          request.pin,
          networkOfTransaction(transaction) ?? networkId,
        ).catch((failure) => {
          const error = signer ? sanitizeBLEError(failure) : toError(failure);
          onLedger?.onLedgerRejected?.({ index, total, error });
          throw error;
        });
        signed.push(bytesToBase64(bytes));
      } else {
        signed.push(entry.txn);
      }
      onLedger?.onLedgerSigned?.({ index, total });
    }
    return signed;
  } finally {
    AccountSecureStorage.clearPrivateKeyCache();
  }
}

/**
 * Only what the chosen account sends is ever signed: `signers` can keep it from signing, and can't bring in
 * another account of the wallet. An empty list says that nobody here should sign.
 */
export function isOurs(
  { signers, authAddr }: WalletConnectTransaction,
  { sender }: Transaction,
  accountAddress: string,
): boolean {
  if (sender.toString() !== accountAddress || signers?.length === 0) return false;
  const expected = signers?.[0] || accountAddress;
  // For a rekeyed account an application may name the address whose key signs
  return expected === accountAddress || expected === authAddr;
}
