import { bytesToBase64, decodeSignedTransaction, type Transaction } from 'algosdk';

import { explainRefusal, type RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { verifySignedTransaction } from './verifySignedTransaction';

/**
 * Throws unless the scanned text proves that the signer phone has the key of the transaction's sender. It must have
 * signed exactly this transaction, as signatures of earlier ones are public.
 *
 * `request` is the request that the signer phone has scanned, if there was one.
 */
export function checkProof(
  text: string,
  expected: Transaction,
  request?: RemoteSignerRequest,
): void {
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
  const { error } = verifySignedTransaction(bytesToBase64(signed), expected.sender.toString());
  if (error) throw new Error(error);
  if (decodeSignedTransaction(signed).txn.txID() !== expected.txID())
    throw new Error('The signed transaction is not the verification transaction');
}
