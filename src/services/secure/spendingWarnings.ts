import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { findSigner } from './signers';

export interface SpendingWarning {
  title: string;
  explanation: string;
}

/**
 * Warnings for a payment to one of the wallet's accounts, if this wallet can't spend the money there. For example, a
 * stranger can rekey an account to a key of this wallet on one network, and keep control of it on the other one.
 */
export async function findSpendingWarnings(
  address: string,
  networkIds: readonly NetworkId[],
): Promise<SpendingWarning[]> {
  const signers = await Promise.all(networkIds.map((id) => findSigner(address, id)));
  const reasons = new Map<string, NetworkId[]>();
  signers.forEach(({ cannotSignReason }, i) => {
    if (cannotSignReason)
      reasons.set(cannotSignReason, [...(reasons.get(cannotSignReason) ?? []), networkIds[i]!]);
  });
  return [...reasons].map(([explanation, places]) => ({
    title: `What arrives here on ${places.map(getNetworkDisplayName).join(' or ')} can’t be spent from this wallet`,
    explanation,
  }));
}
