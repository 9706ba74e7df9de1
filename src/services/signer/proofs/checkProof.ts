import { bytesToBase64, decodeSignedTransaction, type Transaction } from 'algosdk';

import { explainRefusal, type RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { verifySignedTransaction } from './verifySignedTransaction';

/**
 * Fails unless the scanned text shows that the other phone holds the key of the transaction's sender. It
 * has to sign this very transaction: the account's earlier ones are public, signatures included.
 *
 * `request` is what was shown to that phone, where it was asked with one.
 */
export function checkProof(text: string, wanted: Transaction, request?: RemoteSignerRequest): void {
  const response = RemoteSignerService.decodePayload(text);
  if (!RemoteSignerService.isResponse(response))
    throw new Error('Scanned data is not a valid signing response');
  if (!response.ok)
    throw new Error(explainRefusal(response, 'Signing was rejected on the airgap device'));
  const mismatch = request && RemoteSignerService.validateResponse(response, request).error;
  if (mismatch) throw new Error(mismatch);

  const [signed, ...more] = RemoteSignerService.extractSignedTransactions(response);
  if (!signed) throw new Error('No signed transactions in response');
  if (more.length > 0) throw new Error(`Expected 1 signed transaction, got ${more.length + 1}`);
  const { error } = verifySignedTransaction(bytesToBase64(signed), wanted.sender.toString());
  if (error) throw new Error(error);
  if (decodeSignedTransaction(signed).txn.txID() !== wanted.txID())
    throw new Error('The signed transaction is not the verification transaction');
}
