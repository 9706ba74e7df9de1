import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { findSigner } from '@/services/secure/signers';

/** Whether an account can opt in to an asset, or opt out of it. */
export interface OptInValidation {
  valid: boolean;
  /** The reason for the user, if not. */
  error?: string;
  /** Must be confirmed by the user first. */
  warning?: string;
  /** By how much the opt-in raises the account's minimum balance, in base units. */
  mbrCost?: bigint;
  /** The balance in base units, which an opt-out would give away. Only set if the account holds the asset. */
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

/** Why this phone can't sign an opt-in or opt-out for the account. Undefined if it can. */
export async function refusalToSign(
  address: string,
  networkId: NetworkId,
): Promise<string | undefined> {
  const { keyLocation, cannotSignReason } = await findSigner(address, networkId);
  return keyLocation === 'remote'
    ? 'This account signs on an air-gapped signer, with which assets cannot be added or removed here.'
    : cannotSignReason;
}
