/*
 * Takes a request through validation and signing, and reports each stage to the callbacks.
 * Transfers and other requests that the wallet sends go through `sendOnce`; a batch is only signed
 * and handed back. `validateRequest` settles the network first, then finds the signer for it, and
 * both are passed on so that the later steps use the same ones. Errors on the way become a failed
 * result.
 */
import { toError } from '@/utils/errors/errorCauses';
import { findSigner } from '@/services/secure/signers';
import { networkOfRequest } from '@/services/transactions/requestNetwork';
import { requestKinds, toSendRequest } from '@/services/transactions/requests';
import { sendOnce, toSigningResult } from '@/services/transactions/send/sendOnce';
import { signBatch } from '@/services/transactions/sign/batchSigning';
import { assertCanSign, type SigningOptions } from '@/services/transactions/sign/signing';
import type {
  SigningCallbacks,
  SigningRequest,
  SigningResult,
} from '@/services/transactions/types';

/** Rejects if the account can't sign or a parameter is missing. */
async function validateRequest(
  request: SigningRequest,
  callbacks: SigningCallbacks,
): Promise<SigningOptions> {
  const { account, type, pin, rekeyParams, applParams } = request;
  if (!account) throw new Error('Account is required');
  if (!type) throw new Error('Transaction type is required');
  const { address } = account;
  const networkId = networkOfRequest(request);
  // A signer that came with the request is used as it is, which saves the lookup.
  const signer = await (request.signer ?? findSigner(address, networkId));
  assertCanSign(signer, callbacks);
  // `Object.hasOwn` ignores inherited names: a type such as 'toString' would otherwise be found on
  // the prototype.
  if (!Object.hasOwn(requestKinds, type)) throw new Error(`Unsupported transaction type: ${type}`);
  const { params, missing, unsupportedOnSigner } = requestKinds[type];
  if (signer.keyLocation === 'remote' && unsupportedOnSigner)
    throw new Error(
      `This account signs on an air-gapped signer, with which the wallet cannot ${unsupportedOnSigner}. (Unsupported transaction type for remote signing: ${type})`,
    );
  // `params` is the name of the request field that this kind of request needs, and `missing` is
  // its error message.
  if (!request[params]) throw new Error(missing);
  if (type === 'rekey' && !rekeyParams?.rekeyToAddress)
    throw new Error('Target rekey address required for standard rekey');
  if (type === 'appl' && !applParams?.appId)
    throw new Error('Application ID required for app call transactions');
  return { address, networkId, pin, signer, callbacks };
}

async function executeRequest(
  request: SigningRequest,
  callbacks: SigningCallbacks,
): Promise<SigningResult> {
  try {
    callbacks.onAuthStart?.();
    const signing = await validateRequest(request, callbacks);
    callbacks.onAuthSuccess?.();
    callbacks.onSigningStart?.();
    // Nothing is returned for a request that the wallet doesn't send itself, which leaves the
    // batches for the code below.
    const sending = toSendRequest(request, signing.networkId);
    if (sending) return toSigningResult(await sendOnce(sending, signing));

    const signedTransactions = await signBatch(request.walletConnectParams!, signing);
    callbacks.onNetworkSubmit?.(); // the dApp submits them
    return { success: true, signedTransactions };
  } catch (error) {
    // The stage callbacks also run inside the `try`, so an exception from one of them ends up here
    // as well.
    return { success: false, error: toError(error) };
  }
}

/** Signs and submits requests. The user must already be authenticated by the `TransactionAuthController`. */
export const unifiedSigner = {
  /** Never rejects: the result contains any error. */
  async signTransaction(
    request: SigningRequest,
    callbacks: SigningCallbacks = {},
  ): Promise<SigningResult> {
    const result = await executeRequest(request, callbacks);
    if (result.error) callbacks.onError?.(result.error);
    // Called after failures too, in that case after `onError`.
    callbacks.onComplete?.(result);
    return result;
  },
};
