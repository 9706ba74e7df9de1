import { equalBytes } from '@noble/ciphers/utils.js';

import { ignoreNotFound } from '@/services/network/api/failures';
import { getNetworkDisplayName, type NetworkId, REWARDS_FEE } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { KeyregParams, RekeyParams } from '@/services/transactions/types';
import { readSigningKeysOn } from './signingKeys';

/** Whether the account's key is the one that the request asks for, and stays so. Without `rekeyToAddress`, that is its own key. */
export async function isRekeyed(
  { fromAddress, rekeyToAddress = fromAddress }: RekeyParams,
  networkId: NetworkId,
): Promise<boolean> {
  const { current, next } = await readSigningKeysOn(networkId, fromAddress);
  if (!current)
    throw new Error(`${getNetworkDisplayName(networkId)} does not answer. Try again in a while.`);
  return current === rekeyToAddress && next.length === 0;
}

/** Whether the account takes part in consensus as requested: with these keys, not at the moment, or never again. */
export async function isRegistered(
  { address, voteKey, nonParticipation, fee = 0 }: KeyregParams,
  networkId: NetworkId,
): Promise<boolean> {
  const algod = NetworkService.getInstance(networkId).getAlgodClient();
  const account = await algod.accountInformation(address).exclude('all').do();
  const { status, participation, incentiveEligible } = account;
  if (nonParticipation) return status === 'NotParticipating';
  if (!voteKey) return status === 'Offline';
  if (fee >= REWARDS_FEE && !incentiveEligible) return false;
  const registeredKey = participation?.voteParticipationKey;
  return status === 'Online' && !!registeredKey && equalBytes(registeredKey, voteKey);
}

export async function isHolding(
  address: string,
  assetId: number,
  networkId: NetworkId,
): Promise<boolean> {
  const algod = NetworkService.getInstance(networkId).getAlgodClient();
  const found = await algod.accountAssetInformation(address, assetId).do().catch(ignoreNotFound);
  return !!found?.assetHolding;
}
