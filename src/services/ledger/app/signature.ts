import { decodeUnsignedTransaction, type Transaction } from 'algosdk';

import { errorMessage } from '@/utils/errors/errorMessage';
import { LedgerAccountError, LedgerUserRejectedError } from '@/services/model/errors';

/** Decodes the transaction if necessary. */
export function ensureTransactionInstance(transaction: Transaction | Uint8Array): Transaction {
  const invalid = (message: string, options?: ErrorOptions) =>
    new LedgerAccountError(message, 'LEDGER_INVALID_TRANSACTION', options);
  if (transaction instanceof Uint8Array) {
    try {
      return decodeUnsignedTransaction(transaction);
    } catch (cause) {
      throw invalid(`Failed to decode transaction bytes: ${errorMessage(cause)}`, { cause });
    }
  }
  for (const operation of ['txID', 'toByte'] as const) {
    if (typeof transaction?.[operation] !== 'function')
      throw invalid(`Invalid transaction payload - missing ${operation}`);
  }
  return transaction;
}

/** The client returns the device's raw response, which may end with a status code, or consist only of it. */
export function readSignature(answer: Uint8Array | null): Uint8Array {
  if (!answer?.length) {
    throw new LedgerAccountError('Ledger returned an empty signature', 'LEDGER_EMPTY_SIGNATURE');
  }
  const hasStatus = answer.length === 66 && answer[64] === 0x90 && answer[65] === 0x00;
  const signature = new Uint8Array(hasStatus ? answer.subarray(0, 64) : answer);
  if (signature.length === 64) return signature;
  if (signature.length <= 2) {
    throw new LedgerUserRejectedError('Transaction rejected on Ledger device');
  }
  throw new LedgerAccountError(
    `Invalid signature length from Ledger: expected 64, got ${signature.length}`,
    'LEDGER_INVALID_SIGNATURE_LENGTH',
  );
}
