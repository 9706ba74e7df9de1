import { findKeyHolder } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';

/** Who signs for an address on one network. */
export interface SigningInfo {
  /** False together with a `signingAccountId`: that account signs, on its Ledger or signer phone. */
  canSign: boolean;
  signingAddress: string;
  signingAccountId?: string;
  isRekeyed: boolean;
  authAddress?: string;
}

/** Never fails. When the network can't be asked, the wallet's record tells what was last known. */
export async function getSigningInfo(address: string, networkId?: NetworkId): Promise<SigningInfo> {
  const nobody = { canSign: false, signingAddress: address, isRekeyed: false };
  try {
    const wallet = await readWallet();
    const account = accountAt(wallet, address);
    if (!wallet || !account) return nobody;

    const authAddress = await readAuthAddress(address, networkId).catch(() =>
      account.type === AccountType.REKEYED ? account.authAddress : undefined,
    );
    const signer = findKeyHolder(wallet, authAddress ?? address);
    const signsForItself = !authAddress && signer?.type === AccountType.LEDGER;
    return {
      canSign: signer?.type === AccountType.STANDARD || signsForItself,
      signingAddress: authAddress ?? address,
      signingAccountId: signer?.id,
      isRekeyed: authAddress !== undefined,
      authAddress,
    };
  } catch (error) {
    console.error('Failed to get signing info:', error);
    return nobody;
  }
}

/** The address that signs for another one on a network; nothing when the address signs for itself. */
export async function readAuthAddress(
  address: string,
  networkId?: NetworkId,
): Promise<string | undefined> {
  const info = await NetworkService.getInstance(networkId).getAccountRekeyInfo(address, true);
  return info.isRekeyed ? info.authAddress : undefined;
}
