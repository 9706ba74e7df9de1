import { toJson } from '@/utils/json/bigintJson';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { TransactionTracker } from './check/sendingLog';
import { buildApplicationCall, buildKeyreg } from './create/directTransactions';
import { ANY_COST, costOf } from './create/fees';
import { buildRekey, buildRekeyReverse, getRekeyCacheKey, isRekeyOn } from './create/rekeys';
import { buildTransfer, getTransactionCacheKey } from './create/transfers';
import { networkOfRequest } from './requestNetwork';
import { journal } from './send/journal';
import type { Sending } from './send/sending';
import type {
  RekeyParams,
  SigningRequest,
  SigningRequestType,
  SingleTransaction,
  TransactionRequest,
} from './types';

/** What a request of one type is, wherever the key is that signs it. */
interface RequestKind {
  /** The parameter record that it needs, and what to say when that is missing. */
  params: 'transferParams' | 'rekeyParams' | 'walletConnectParams' | 'keyregParams' | 'applParams';
  missing: string;
  /** What a signer phone is told that it signs. */
  description?: string;
  /** What the wallet can't do with a signer phone. */
  notOnSigner?: string;
  /** What the wallet makes and sends; absent for what is signed and handed back. */
  sendingOf?: (request: SigningRequest, networkId: NetworkId) => Sending;
}

const transfer: RequestKind = {
  params: 'transferParams',
  missing: 'Transfer parameters required for transfer transactions',
  sendingOf: ({ transferParams }, networkId) => transferOf({ ...transferParams!, networkId }),
};

const rekey: RequestKind = {
  params: 'rekeyParams',
  missing: 'Rekey parameters required for rekey transactions',
  sendingOf: ({ type, rekeyParams }, networkId) =>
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
    notOnSigner: 'register participation keys',
    sendingOf: ({ type, keyregParams, maxCost }, networkId) => ({
      key: toJson([type, keyregParams, networkId]),
      build: () => buildKeyreg(keyregParams!, networkId, maxCost),
      maxCost,
      networkId,
      attempts: 1,
    }),
  },
  appl: {
    params: 'applParams',
    missing: 'Application parameters required for app call transactions',
    notOnSigner: 'call an application',
    sendingOf: ({ type, applParams, maxCost }, networkId) => ({
      key: toJson([type, applParams, networkId]),
      build: () => buildApplicationCall(applParams!, networkId, maxCost),
      maxCost,
      networkId,
      attempts: 1,
    }),
  },
};

/** What the network asks for such a request at the moment, in base units of its coin. */
export async function estimateRequestCost(request: SigningRequest): Promise<bigint> {
  const { sendingOf } = requestKinds[request.type];
  if (!sendingOf) return 0n;
  return costOf(
    await sendingOf({ ...request, maxCost: ANY_COST }, networkOfRequest(request)).build(),
  );
}

export function transferOf(asked: TransactionRequest): Sending {
  const request = settleNetwork(asked);
  const { from, to, amount, assetType, networkId, maxCost } = request;
  // A payment of nothing carries a message, and whoever chats may go on paying
  const isMessage = assetType === 'zun' && amount === 0n;
  return {
    key: getTransactionCacheKey(request),
    build: () => buildTransfer(request),
    maxCost,
    networkId,
    parties: [to],
    failure: 'Transaction failed',
    onSent: async (id) => {
      if (!isMessage) await TransactionTracker.recordTransaction(id, from, to, amount);
    },
  };
}

/** Without a target the key goes back to the account itself. */
export function rekeyOf(asked: RekeyParams): Sending<SingleTransaction> {
  const input = settleNetwork(asked);
  const { fromAddress, rekeyToAddress, networkId } = input;
  const isRemoval = rekeyToAddress === undefined;
  return {
    key: getRekeyCacheKey(input),
    build: () => (isRemoval ? buildRekeyReverse(input) : buildRekey({ ...input, rekeyToAddress })),
    networkId,
    failure: isRemoval ? 'Reverse rekey transaction failed' : 'Rekey transaction failed',
    async onSent(id) {
      // Asked for again, an earlier one must not pass for what holds now
      await journal.settle(
        (entry) =>
          entry.transactionId !== id &&
          entry.address === fromAddress &&
          isRekeyOn(networkId, entry.key),
      );
      await TransactionTracker.recordTransaction(id, fromAddress, fromAddress, 0n);
    },
  };
}

/** Without a network the active one is meant, as it is now: the user may change it before the end. */
function settleNetwork<T extends { networkId?: NetworkId }>(request: T) {
  const networkId = NetworkService.getInstance(request.networkId).getCurrentNetworkId();
  return { ...request, networkId };
}
