import {
  base64ToBytes,
  bytesToBase64,
  makeApplicationNoOpTxnFromObject,
  makeKeyRegistrationTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { genesisHashes } from '@/services/network/genesisHashes';
import { MIN_FEE, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { asSingle, encodeNote, getFreshParams } from './building';
import type { ApplParams, KeyregParams, SigningRequest } from '@/services/transactions/types';

/**
 * The transaction of a request in Base64, for the review. Only its valid rounds, which the node tells, are missing.
 * Undefined if it can't be built, for example for application 0.
 */
export function previewRequest(
  { keyregParams, applParams }: Pick<SigningRequest, 'keyregParams' | 'applParams'>,
  networkId: NetworkId,
  fee: bigint,
): string | undefined {
  const genesisHash = base64ToBytes(genesisHashes[networkId]);
  const rounds = { firstValid: 1, lastValid: 1 };
  const suggestedParams = { fee, flatFee: true, minFee: MIN_FEE, genesisHash, ...rounds };
  try {
    const transaction = applParams
      ? makeApplicationCall(applParams, suggestedParams)
      : keyregParams && makeKeyreg(keyregParams, suggestedParams);
    return transaction && bytesToBase64(transaction.toByte());
  } catch {
    return undefined;
  }
}

export const buildKeyreg = async (params: KeyregParams, networkId?: NetworkId, maxCost?: bigint) =>
  asSingle(makeKeyreg(params, await paramsWithFee(params.fee, networkId)), params.fee || maxCost);

export const buildApplicationCall = async (
  params: ApplParams,
  networkId?: NetworkId,
  maxCost?: bigint,
) =>
  asSingle(
    makeApplicationCall(params, await paramsWithFee(params.fee, networkId)),
    params.fee || maxCost,
  );

function makeKeyreg(params: KeyregParams, suggestedParams: SuggestedParams): Transaction {
  const common = { sender: params.address, note: encodeNote(params.note), suggestedParams };
  if (params.nonParticipation)
    return makeKeyRegistrationTxnWithSuggestedParamsFromObject({
      ...common,
      nonParticipation: true,
    });
  const { voteKey, selectionKey, stateProofKey, voteFirst, voteLast, voteKeyDilution } = params;
  const keys = { voteKey, selectionKey, stateProofKey, voteFirst, voteLast, voteKeyDilution };
  return makeKeyRegistrationTxnWithSuggestedParamsFromObject({ ...common, ...keys });
}

function makeApplicationCall(params: ApplParams, suggestedParams: SuggestedParams): Transaction {
  const { senderAddress, appId, appArgs, foreignApps, foreignAssets, accounts, boxes } = params;
  return makeApplicationNoOpTxnFromObject({
    sender: senderAddress,
    appIndex: appId,
    appArgs,
    foreignApps,
    foreignAssets,
    accounts,
    boxes,
    note: encodeNote(params.note),
    suggestedParams,
  });
}

async function paramsWithFee(
  fee: number | bigint | undefined,
  networkId?: NetworkId,
): Promise<SuggestedParams> {
  const params = await getFreshParams(NetworkService.getInstance(networkId));
  return fee ? { ...params, fee, flatFee: true } : params;
}
