/*
 * Builds key registrations and application calls from parameters that are already complete,
 * without simulating them. The two async builders fetch fresh parameters, apply a requested fee
 * and check the resulting cost. The two functions that make the transactions ask no node, so the
 * preview can use them with placeholder rounds.
 */
import {
  makeApplicationNoOpTxnFromObject,
  makeKeyRegistrationTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { asSingle, encodeNote, getFreshParams } from './building';
import type { ApplParams, KeyregParams } from '@/services/transactions/types';

/**
 * A requested fee is also the limit for the cost check. If it is absent or 0, `maxCost` applies,
 * and without either only a low fee is accepted.
 */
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

export function makeKeyreg(params: KeyregParams, suggestedParams: SuggestedParams): Transaction {
  const common = { sender: params.address, note: encodeNote(params.note), suggestedParams };
  // Such a registration carries no keys, so any that were passed are ignored.
  if (params.nonParticipation)
    return makeKeyRegistrationTxnWithSuggestedParamsFromObject({
      ...common,
      nonParticipation: true,
    });
  const { voteKey, selectionKey, stateProofKey, voteFirst, voteLast, voteKeyDilution } = params;
  const keys = { voteKey, selectionKey, stateProofKey, voteFirst, voteLast, voteKeyDilution };
  return makeKeyRegistrationTxnWithSuggestedParamsFromObject({ ...common, ...keys });
}

export function makeApplicationCall(
  params: ApplParams,
  suggestedParams: SuggestedParams,
): Transaction {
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
  // With `flatFee`, the SDK takes the fee as the total instead of a price per byte. A fee of 2,000
  // stays 2,000, where a price of 2,000 would make 500,000 for 250 bytes. A fee of 0 keeps the
  // suggested one.
  return fee ? { ...params, fee, flatFee: true } : params;
}
