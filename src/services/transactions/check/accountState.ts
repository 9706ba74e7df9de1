import { equalBytes } from '@noble/ciphers/utils.js';

import { ignoreNotFound } from '@/services/network/api/failures';
import { type NetworkId, REWARDS_FEE } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { KeyregParams, RekeyParams } from '@/services/transactions/types';

/** Whether the account's key is the one that the request asks for. Without `rekeyToAddress`, that is its own key. */
export async function isRekeyed(
  { fromAddress, rekeyToAddress = fromAddress }: RekeyParams,
  networkId: NetworkId,
): Promise<boolean> {
  const network = NetworkService.getInstance(networkId);
  const { authAddress } = await network.getNodeAccount(fromAddress, { holdings: false });
  return (authAddress ?? fromAddress) === rekeyToAddress;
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
