import { toJson } from '@/utils/json/bigintJson';
import { toError } from '@/utils/errors/errorCauses';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { requireSigner } from '@/services/secure/signers';
import { signBatch } from '@/services/transactions/sign/batchSigning';
import {
  buildApplicationCall,
  buildKeyreg,
} from '@/services/transactions/create/directTransactions';
import { networkOfRequest } from '@/services/transactions/requestNetwork';
import { sendOnce, toSigningResult } from '@/services/transactions/send/sending';
import { TransactionService } from '@/services/transactions/TransactionService';
import type {
  BuiltTransaction,
  SigningCallbacks,
  SigningRequest,
  SigningRequestType,
  SigningResult,
} from '@/services/transactions/types';

/** The account's key is on another phone, which the signing controller asks by QR code. */
export class RemoteSignerRequiredError extends Error {
  override readonly name = 'RemoteSignerRequiredError';
}

type CarryOut = (request: SigningRequest, callbacks: SigningCallbacks) => Promise<SigningResult>;

interface Kind {
  /** The parameter record that the type needs, and what to say when it is missing. */
  params: 'transferParams' | 'rekeyParams' | 'walletConnectParams' | 'keyregParams' | 'applParams';
  missing: string;
  carryOut: CarryOut;
}

const transfer: Kind = {
  params: 'transferParams',
  missing: 'Transfer parameters required for transfer transactions',
  carryOut: ({ transferParams, account, pin }, callbacks) =>
    TransactionService.sendTransaction(transferParams!, account, pin, callbacks).then(
      toSigningResult,
    ),
};

const rekey: Kind = {
  params: 'rekeyParams',
  missing: 'Rekey parameters required for rekey transactions',
  async carryOut({ type, rekeyParams, account, pin, networkId }, callbacks) {
    const { fromAddress, rekeyToAddress, note } = rekeyParams!;
    const input = { fromAddress, note, networkId: rekeyParams!.networkId ?? networkId };
    const outcome =
      type === 'rekey'
        ? await TransactionService.sendRekeyTransaction(
            { ...input, rekeyToAddress: rekeyToAddress! },
            account,
            pin,
            callbacks,
          )
        : await TransactionService.sendRekeyReverseTransaction(input, account, pin, callbacks);
    return toSigningResult(outcome);
  },
};

const batch: Kind = {
  params: 'walletConnectParams',
  missing: 'Batch parameters required for batch signing',
  async carryOut(request, callbacks) {
    const signedTransactions = await signBatch(request, request.walletConnectParams!, callbacks);
    callbacks.onNetworkSubmit?.(); // whoever asked submits them
    return { success: true, signedTransactions };
  },
};

const keyreg: Kind = {
  params: 'keyregParams',
  missing: 'Keyreg parameters required for key registration transactions',
  carryOut: (request, callbacks) => {
    const params = request.keyregParams!;
    return sendDirectly(request, params, params.address, callbacks, (networkId) =>
      buildKeyreg(params, networkId),
    );
  },
};

const applicationCall: Kind = {
  params: 'applParams',
  missing: 'Application parameters required for app call transactions',
  carryOut: (request, callbacks) => {
    const params = request.applParams!;
    return sendDirectly(request, params, params.senderAddress, callbacks, (networkId) =>
      buildApplicationCall(params, networkId),
    );
  },
};

const kinds: Record<SigningRequestType, Kind> = {
  zun_transfer: transfer,
  asa_transfer: transfer,
  arc200_transfer: transfer,
  arc72_transfer: transfer,
  rekey,
  rekey_reverse: rekey,
  batch_transaction: batch,
  walletconnect_batch: batch,
  keyreg,
  appl: applicationCall,
};

async function sendDirectly(
  { type, networkId, pin }: SigningRequest,
  params: { networkId?: NetworkId },
  address: string,
  callbacks: SigningCallbacks,
  build: (networkId: NetworkId) => Promise<BuiltTransaction>,
): Promise<SigningResult> {
  const network = NetworkService.getInstance(params.networkId ?? networkId).getCurrentNetworkId();
  const outcome = await sendOnce({
    key: toJson([type, params, network]),
    build: () => build(network),
    address,
    pin,
    networkId: network,
    callbacks,
    attempts: 1,
  });
  return toSigningResult(outcome);
}

/** Fails with the first thing that is missing. */
async function validateRequest(request: SigningRequest): Promise<void> {
  const { account, type, rekeyParams, applParams } = request;
  if (!account) throw new Error('Account is required');
  if (!type) throw new Error('Transaction type is required');
  const { place } = await requireSigner(account.address, networkOfRequest(request));
  if (place === 'remote')
    throw new RemoteSignerRequiredError(
      'This account uses remote signing via QR codes. Please use the remote signer flow instead of direct signing.',
    );
  if (!Object.hasOwn(kinds, type)) throw new Error(`Unsupported transaction type: ${type}`);
  const { params, missing } = kinds[type];
  if (!request[params]) throw new Error(missing);
  if (type === 'rekey' && !rekeyParams?.rekeyToAddress)
    throw new Error('Target rekey address required for standard rekey');
  if (type === 'appl' && !applParams?.appId)
    throw new Error('Application ID required for app call transactions');
}

async function carryOut(
  request: SigningRequest,
  callbacks: SigningCallbacks,
): Promise<SigningResult> {
  try {
    callbacks.onAuthStart?.();
    await validateRequest(request);
    callbacks.onAuthSuccess?.();
    callbacks.onSigningStart?.();
    return await kinds[request.type].carryOut(request, callbacks);
  } catch (error) {
    return { success: false, error: toError(error) };
  }
}

/** Carries out signing requests. The signing controller has authenticated the user before it calls. */
export const unifiedSigner = {
  /** Never rejects: every failure is in the result. */
  async signTransaction(
    request: SigningRequest,
    callbacks: SigningCallbacks = {},
  ): Promise<SigningResult> {
    const result = await carryOut(request, callbacks);
    if (result.error) callbacks.onError?.(result.error);
    callbacks.onComplete?.(result);
    return result;
  },
};
