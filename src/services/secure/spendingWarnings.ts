import { readWallet } from '@/services/accounts/record/walletRecord';
import { findKeyHolder } from '@/services/model/ownAccount';
import {
  AVAILABLE_NETWORKS,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import { findSigner, findSigners } from './signers';

export interface SpendingWarning {
  title: string;
  explanation: string;
}

/**
 * Warnings about one of the wallet's accounts, if this wallet can't spend what arrives there. For example, a
 * stranger can rekey an account to a key of this wallet on one network, and keep control of it on the other one.
 */
export async function findSpendingWarnings(address: string): Promise<SpendingWarning[]> {
  const signers = await findSigners(address);
  const reasons = new Map<string, NetworkId[]>();
  signers.forEach(({ cannotSignReason }, i) => {
    if (cannotSignReason)
      reasons.set(cannotSignReason, [
        ...(reasons.get(cannotSignReason) ?? []),
        AVAILABLE_NETWORKS[i]!,
      ]);
  });
  return [...reasons].map(([explanation, places]) => ({
    title: `What arrives here on ${places.map(getNetworkDisplayName).join(' or ')} can’t be spent from this wallet`,
    explanation,
  }));
}

/**
 * Whether the user may take the account for their own, although this wallet can't sign for it on the network. Not true
 * for an account that is only watched: its owner is known to be somebody else, or another wallet.
 */
export async function isOwnButOutOfReach(address: string, networkId: NetworkId): Promise<boolean> {
  const wallet = await readWallet();
  if ((await findSigner(address, networkId)).keyHolder) return false;
  if (wallet && findKeyHolder(wallet, address)) return true;
  return (await findSigners(address)).some(({ keyHolder }) => keyHolder);
}
