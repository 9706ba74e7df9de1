import {
  makeAssetTransferTxnWithSuggestedParamsFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { isValidAddress } from '@/utils/codecs/address';
import { toJson } from '@/utils/json/bigintJson';
import { NetworkService } from '@/services/network/NetworkService';
import { Arc200TransactionService } from './Arc200TransactionService';
import { Arc72TransactionService } from './Arc72TransactionService';
import { asSingle, encodeNote, getFreshParams } from './building';
import { assertCost } from './fees';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import type {
  BuiltTransaction,
  TransactionRequest,
  TransferAssetType,
} from '@/services/transactions/types';

export function determineAssetType(request: TransactionRequest): TransferAssetType {
  const { assetType, contractId, tokenId, assetId } = request;
  if (assetType) return assetType;
  if (contractId) return tokenId === undefined ? 'arc200' : 'arc72';
  return assetId ? 'asa' : 'zun';
}

/** Two requests have the same key only if all their fields are equal, except `maxCost`. */
export function getTransactionCacheKey(request: TransactionRequest): string {
  const { from, to, amount, assetType, contractId, tokenId, note } = request;
  const assetId = contractId ? undefined : request.assetId; // some callers pass both for a token
  const networkId = NetworkService.getInstance(request.networkId).getCurrentNetworkId();
  return toJson(
    [from, to, amount, assetId, assetType, contractId, tokenId, note, networkId].map(
      (field) => field ?? null,
    ),
  );
}

export async function buildTransfer(request: TransactionRequest): Promise<BuiltTransaction> {
  const kind = determineAssetType(request);
  if (!Object.hasOwn(builders, kind)) throw new Error('Unknown asset type');
  const { name, build } = builders[kind];
  return withErrorContext(`${name} transaction build failed`, async () => {
    const built = await build(request);
    if (built.transactions) assertCost(built, request.maxCost);
    return built;
  });
}

const builders: Record<
  TransferAssetType,
  { name: string; build: (request: TransactionRequest) => Promise<BuiltTransaction> }
> = {
  zun: {
    name: 'ZUN',
    async build(request) {
      const suggestedParams = await getFreshParams(NetworkService.getInstance(request.networkId));
      assertParties(request);
      if (request.amount < 0n) throw new Error('Amount cannot be negative');
      return asSingle(makePayment(request, suggestedParams), request.maxCost);
    },
  },

  asa: {
    name: 'ASA',
    async build(request) {
      const suggestedParams = await getFreshParams(NetworkService.getInstance(request.networkId));
      assertParties(request);
      if (request.amount <= 0n) throw new Error('Amount must be greater than 0');
      if (!request.assetId) throw new Error('Asset ID is required for ASA transactions');
      return asSingle(makeAssetTransfer(request, suggestedParams), request.maxCost);
    },
  },

  arc200: {
    name: 'ARC-200',
    async build({ contractId, ...transfer }) {
      if (!contractId) throw new Error('Contract ID is required for ARC-200 transactions');
      return Arc200TransactionService.buildArc200TransferGroup({ ...transfer, contractId });
    },
  },

  arc72: {
    name: 'ARC-72',
    async build({ contractId, tokenId, ...transfer }) {
      if (!contractId) throw new Error('Contract ID is required for ARC-72 transactions');
      if (tokenId === undefined) throw new Error('Token ID is required for ARC-72 transactions');
      return Arc72TransactionService.buildArc72TransferGroup({ ...transfer, contractId, tokenId });
    },
  },
};

function assertParties({ from, to }: TransactionRequest): void {
  if (!isValidAddress(from)) throw new Error('Invalid sender address');
  if (!isValidAddress(to)) throw new Error('Invalid recipient address');
}

export const makePayment = (
  { from, to, amount, note }: TransactionRequest,
  suggestedParams: SuggestedParams,
): Transaction =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: from,
    receiver: to,
    amount,
    note: encodeNote(note),
    suggestedParams,
  });

export const makeAssetTransfer = (
  { from, to, amount, assetId = 0, note }: TransactionRequest,
  suggestedParams: SuggestedParams,
): Transaction =>
  makeAssetTransferTxnWithSuggestedParamsFromObject({
    sender: from,
    receiver: to,
    amount,
    assetIndex: assetId,
    note: encodeNote(note),
    suggestedParams,
  });
