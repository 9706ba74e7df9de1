import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { findSigner } from './signers';

export interface OutOfReach {
  title: string;
  explanation: string;
}

/**
 * Where nobody in this wallet can spend what one of its accounts receives, for whoever is about to pay it. Anybody
 * can have an account listed here: rekeyed to a key of this wallet on one network, and their own on the other.
 */
export async function findOutOfReach(
  address: string,
  networkIds: readonly NetworkId[],
): Promise<OutOfReach[]> {
  const signers = await Promise.all(networkIds.map((id) => findSigner(address, id)));
  const reasons = new Map<string, NetworkId[]>();
  signers.forEach(({ refusal }, i) => {
    if (refusal) reasons.set(refusal, [...(reasons.get(refusal) ?? []), networkIds[i]!]);
  });
  return [...reasons].map(([explanation, places]) => ({
    title: `What arrives here on ${places.map(getNetworkDisplayName).join(' or ')} can’t be spent from this wallet`,
    explanation,
  }));
}
