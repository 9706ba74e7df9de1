import { toJson } from '@/utils/json/bigintJson';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { isRegistered, isRekeyed } from './check/accountState';
import { buildApplicationCall, buildKeyreg } from './create/directTransactions';
import { ANY_COST, costOf } from './create/fees';
import { buildRekey, buildRekeyReverse, getRekeyCacheKey } from './create/rekeys';
import { buildTransfer, getTransactionCacheKey } from './create/transfers';
import { networkOfRequest } from './requestNetwork';
import type { SendRequest } from './sendRequest';
import type {
  RekeyParams,
  SigningRequest,
  SigningRequestType,
  SingleTransaction,
  TransactionRequest,
} from './types';

/** How requests of one type are handled. The same for every kind of signer. */
interface RequestKind {
  /** The field with the request's parameters, and the error message if it is missing. */
  params: 'transferParams' | 'rekeyParams' | 'walletConnectParams' | 'keyregParams' | 'applParams';
  missing: string;
  /** Part of the request to a signer phone, which doesn't show it. */
  description?: string;
  /** For requests that a signer phone can't sign: completes the error message "the wallet cannot …". */
  unsupportedOnSigner?: string;
  /** Absent for transactions that are only signed. The caller sends them, or returns them to a dApp. */
  createSendRequest?: (request: SigningRequest, networkId: NetworkId) => SendRequest;
}

const transfer: RequestKind = {
  params: 'transferParams',
  missing: 'Transfer parameters required for transfer transactions',
  createSendRequest: ({ transferParams }, networkId) =>
    transferOf({ ...transferParams!, networkId }),
};

const rekey: RequestKind = {
  params: 'rekeyParams',
  missing: 'Rekey parameters required for rekey transactions',
  createSendRequest: ({ type, rekeyParams }, networkId) =>
    type === 'rekey'
      ? rekeyOf({ ...rekeyParams!, networkId })
      : rekeyOf({ ...rekeyParams!, networkId, rekeyToAddress: undefined }),
};

const batch: RequestKind = {
  params: 'walletConnectParams',
  missing: 'Batch parameters required for batch signing',
  description: 'dApp Transaction',
};

export const requestKinds: Record<SigningRequestType, RequestKind> = {
  zun_transfer: { ...transfer, description: 'ZUN Transfer' },
  asa_transfer: { ...transfer, description: 'Asset Transfer' },
  arc200_transfer: { ...transfer, description: 'ARC-200 Token Transfer' },
  arc72_transfer: { ...transfer, description: 'NFT Transfer' },
  rekey: { ...rekey, description: 'Account Rekey' },
  rekey_reverse: { ...rekey, description: 'Rekey Reversal' },
  batch_transaction: batch,
  walletconnect_batch: batch,
  keyreg: {
    params: 'keyregParams',
    missing: 'Keyreg parameters required for key registration transactions',
    unsupportedOnSigner: 'register participation keys',
    createSendRequest: ({ type, keyregParams, maxCost }, networkId) => ({
      key: toJson([type, keyregParams!.address, networkId]),
      content: toJson(keyregParams),
      build: () => buildKeyreg(keyregParams!, networkId, maxCost),
      maxCost,
      networkId,
      attempts: 1,
      isInEffect: () => isRegistered(keyregParams!, networkId),
    }),
  },
  appl: {
    params: 'applParams',
    missing: 'Application parameters required for app call transactions',
    unsupportedOnSigner: 'call an application',
    createSendRequest: ({ type, applParams, maxCost }, networkId) => ({
      key: toJson([type, applParams, networkId]),
      build: () => buildApplicationCall(applParams!, networkId, maxCost),
      maxCost,
      networkId,
      attempts: 1,
    }),
  },
};

/** How the request is sent. Undefined if it is only signed. */
export function toSendRequest(request: SigningRequest, networkId = networkOfRequest(request)) {
  const sending = requestKinds[request.type].createSendRequest?.(request, networkId);
  return sending && { ...sending, repeats: request.repeats, summary: request.summary };
}

/** The current cost of a request in base units of the network's coin. */
export async function estimateRequestCost(request: SigningRequest): Promise<bigint> {
  const sending = toSendRequest({ ...request, maxCost: ANY_COST });
  return sending ? costOf(await sending.build()) : 0n;
}

export function transferOf(input: TransactionRequest): SendRequest {
  const request = withActiveNetwork(input);
  const { to, amount, assetType, networkId, maxCost } = request;
  // A payment of 0 contains a chat message, which doesn't count towards the limits on payments
  const isMessage = assetType === 'zun' && amount === 0n;
  return {
    key: getTransactionCacheKey(request),
    build: () => buildTransfer(request),
    maxCost,
    networkId,
    parties: [to],
    failure: 'Transaction failed',
    counted: isMessage ? undefined : { to, amount: String(amount) },
  };
}

/** Without `rekeyToAddress`, an earlier rekeying is reversed. */
export function rekeyOf(input: RekeyParams): SendRequest<SingleTransaction> {
  const request = withActiveNetwork(input);
  const { fromAddress, rekeyToAddress, networkId } = request;
  const isReversal = rekeyToAddress === undefined;
  return {
    // One after another, or an earlier one could still arrive and hand the account over again
    key: ['rekey', fromAddress, networkId].join(':'),
    content: getRekeyCacheKey(request),
    build: () =>
      isReversal ? buildRekeyReverse(request) : buildRekey({ ...request, rekeyToAddress }),
    networkId,
    failure: isReversal ? 'Reverse rekey transaction failed' : 'Rekey transaction failed',
    isInEffect: () => isRekeyed(request, networkId),
    counted: { to: fromAddress, amount: '0' },
  };
}

/** Sets the active network if the request has none, as the user may change it before the request is finished. */
function withActiveNetwork<T extends { networkId?: NetworkId }>(request: T) {
  const networkId = NetworkService.getInstance(request.networkId).getCurrentNetworkId();
  return { ...request, networkId };
}
