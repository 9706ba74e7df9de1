import {
  makeApplicationNoOpTxnFromObject,
  makeKeyRegistrationTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
} from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { asSingle, encodeNote, getFreshParams } from './building';
import type { ApplParams, KeyregParams, SingleTransaction } from '@/services/transactions/types';

export async function buildKeyreg(
  params: KeyregParams,
  networkId?: NetworkId,
  maxCost?: bigint,
): Promise<SingleTransaction> {
  const common = {
    sender: params.address,
    note: encodeNote(params.note),
    suggestedParams: await paramsWithFee(params.fee, networkId),
  };
  if (params.nonParticipation)
    return asSingle(
      makeKeyRegistrationTxnWithSuggestedParamsFromObject({ ...common, nonParticipation: true }),
      params.fee || maxCost,
    );
  const { voteKey, selectionKey, stateProofKey, voteFirst, voteLast, voteKeyDilution } = params;
  const keys = { voteKey, selectionKey, stateProofKey, voteFirst, voteLast, voteKeyDilution };
  return asSingle(
    makeKeyRegistrationTxnWithSuggestedParamsFromObject({ ...common, ...keys }),
    params.fee || maxCost,
  );
}

export async function buildApplicationCall(
  params: ApplParams,
  networkId?: NetworkId,
  maxCost?: bigint,
): Promise<SingleTransaction> {
  const { senderAddress, appId, appArgs, foreignApps, foreignAssets, accounts, boxes } = params;
  return asSingle(
    makeApplicationNoOpTxnFromObject({
      sender: senderAddress,
      appIndex: appId,
      appArgs,
      foreignApps,
      foreignAssets,
      accounts,
      boxes,
      note: encodeNote(params.note),
      suggestedParams: await paramsWithFee(params.fee, networkId),
    }),
    params.fee || maxCost,
  );
}

async function paramsWithFee(
  fee: number | bigint | undefined,
  networkId?: NetworkId,
): Promise<SuggestedParams> {
  const params = await getFreshParams(NetworkService.getInstance(networkId));
  return fee ? { ...params, fee, flatFee: true } : params;
}
