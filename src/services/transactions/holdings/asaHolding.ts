import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { findSigner } from '@/services/secure/signers';

/** Whether an account can take up an asset, or give it up. */
export interface OptInValidation {
  valid: boolean;
  /** Why not, for people. */
  error?: string;
  /** What the user has to agree to first. */
  warning?: string;
  /** What of the account's coins a holding binds, in base units. */
  mbrCost?: bigint;
  /** The holding that would be given up, in base units. */
  amount?: bigint;
}

export interface AsaAccount {
  amount: bigint;
  minBalance: bigint;
  /** Base units; absent when the account has not opted in. */
  holding?: bigint;
}

export async function readAsaAccount(
  address: string,
  assetId: number,
  networkId: NetworkId,
): Promise<AsaAccount> {
  const algod = NetworkService.getInstance(networkId).getAlgodClient();
  const { amount, minBalance, assets } = await algod.accountInformation(address).do();
  const holding = assets?.find((asset) => Number(asset.assetId) === assetId)?.amount;
  return { amount, minBalance, holding };
}

/** Why a holding of the account can't be changed from here, if so. */
export async function refusalToSign(
  address: string,
  networkId: NetworkId,
): Promise<string | undefined> {
  const { keyLocation, cannotSignReason } = await findSigner(address, networkId);
  return keyLocation === 'remote'
    ? 'This account signs on an air-gapped signer, with which assets cannot be added or removed here.'
    : cannotSignReason;
}
