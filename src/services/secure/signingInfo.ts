import type { NetworkId } from '@/services/network/networks';
import { findSigner } from './signers';

/** Who signs for an address on one network. */
export interface SigningInfo {
  /** False for a signer phone and for a Ledger that signs for another account, although `signingAccountId` is set. */
  canSign: boolean;
  signingAddress: string;
  signingAccountId?: string;
  isRekeyed: boolean;
  authAddress?: string;
}

/** The result of `findSigner` as addresses and ids. To decide whether an account can sign, use `findSigner`. */
export async function getSigningInfo(address: string, networkId?: NetworkId): Promise<SigningInfo> {
  const { keyLocation, keyHolder, authAddress } = await findSigner(address, networkId);
  return {
    canSign: keyLocation === 'phone' || (keyLocation === 'ledger' && !authAddress),
    signingAddress: authAddress ?? address,
    signingAccountId: keyHolder?.id,
    isRekeyed: authAddress !== undefined,
    authAddress,
  };
}
