import type { NetworkId } from '@/services/network/networks';
import { findSigner } from './signers';

/** Who signs for an address on one network. */
export interface SigningInfo {
  /** False together with a `signingAccountId`: that account signs, on its Ledger or signer phone. */
  canSign: boolean;
  signingAddress: string;
  signingAccountId?: string;
  isRekeyed: boolean;
  authAddress?: string;
}

/** What `findSigner` answers, as addresses and ids. Whether to go ahead is better asked of that. */
export async function getSigningInfo(address: string, networkId?: NetworkId): Promise<SigningInfo> {
  const { place, holder, authAddress } = await findSigner(address, networkId);
  return {
    canSign: place === 'phone' || (place === 'ledger' && !authAddress),
    signingAddress: authAddress ?? address,
    signingAccountId: holder?.id,
    isRekeyed: authAddress !== undefined,
    authAddress,
  };
}
