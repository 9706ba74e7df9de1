/*
 * Turns a signer's response into the bytes of signed transactions after comparing it with the
 * request. The checks of the response as a whole come first, then each transaction is decoded and
 * compared with the requested one at the same position. A single failure rejects the whole
 * response, so a caller never gets part of a group.
 */
import {
  Address,
  base64ToBytes,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  type SignedTransaction,
} from 'algosdk';

import { processInChunks } from '@/utils/async/processInChunks';
import { getEd25519 } from '@/utils/codecs/ed25519';
import {
  explainRefusal,
  signingAddressOf,
  type RemoteSignerRequest,
  type RemoteSignerRequestTxn,
  type RemoteSignerResponse,
  WrongResponseError,
} from './protocol';
import { RemoteSignerService } from './RemoteSignerService';

/**
 * Returns the encoded signed transactions in the order of the request. Rejects if the response doesn't contain exactly
 * the requested transactions, signed with the expected keys.
 */
export async function readResponse(
  response: RemoteSignerResponse,
  request: RemoteSignerRequest,
): Promise<Uint8Array[]> {
  if (response.id !== request.id) throw new WrongResponseError();
  if (!response.ok) throw new Error(explainRefusal(response, 'Signing was rejected'));
  if (!response.sigs?.length) throw new Error('No signed transactions in response');
  const { valid, error } = RemoteSignerService.validateResponse(response, request);
  if (!valid) throw new Error(error);

  const signed = RemoteSignerService.extractSignedTransactions(response);
  // The index pairs both lists, which needs equal counts and the request's order. The work is
  // split into chunks because decoding and verifying a whole group at once could hold up
  // rendering.
  await processInChunks(request.txns, (entry, i) => checkSignedTransaction(signed[i]!, entry));
  return signed;
}

function checkSignedTransaction(bytes: Uint8Array, entry: RemoteSignerRequestTxn): void {
  const requested = decodeUnsignedTransaction(base64ToBytes(entry.b));
  const signed = decodeSigned(bytes);
  // The id is a hash over the transaction's fields without the signature, so any changed amount or
  // receiver gives another id.
  if (signed.txn.txID() !== requested.txID()) throw new WrongResponseError();
  if (!isSignedBy(signed, signingAddressOf(entry)))
    throw new Error('The response does not hold a valid signature of the account');
}

function decodeSigned(bytes: Uint8Array): SignedTransaction {
  try {
    return decodeSignedTransaction(bytes);
  } catch (cause) {
    throw new Error('The response holds something that is no signed transaction', { cause });
  }
}

function isSignedBy({ txn, sig, sgnr }: SignedTransaction, address: string): boolean {
  // `sgnr` is set if a key other than the sender's has signed, as for a rekeyed account. It is
  // only compared here; the public key for the verification comes from the expected address.
  if (!sig || (sgnr ?? txn.sender).toString() !== address) return false;
  return getEd25519().verify(sig, txn.bytesToSign(), Address.fromString(address).publicKey);
}
