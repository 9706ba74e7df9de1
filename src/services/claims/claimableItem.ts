import type { Arc200Approval } from '@/services/network/api/lodanTypes';
import { NetworkId } from '@/services/network/networks';

/** Only this network has tokens with allowances. */
export const CLAIM_NETWORK = NetworkId.ZUN_MAINNET;

/** An allowance with the data that the screens show. */
export interface ClaimableItem {
  /** The contract id and the owner, joined by an underscore. */
  id: string;
  contractId: number;
  tokenName: string;
  tokenSymbol: string;
  tokenDecimals: number;
  /** The token's decimals could not be loaded, so its amount can't be shown. */
  decimalsUnknown?: true;
  tokenImageUrl?: string;
  tokenVerified: boolean;
  owner: string;
  ownerIlumoName?: string;
  amount: bigint;
  ownerBalance: bigint;
  /** The owner's balance covers the amount, and it wasn't claimed a moment ago. */
  isClaimable: boolean;
  /** It was claimed, but the claim is not confirmed yet. */
  isWaiting?: true;
  approval: Arc200Approval;
}

/** For route parameters, which can't contain a `bigint`. */
export interface SerializableClaimableItem extends Omit<ClaimableItem, 'amount' | 'ownerBalance'> {
  amount: string;
  ownerBalance: string;
}

export const toSerializableClaimableItem = (item: ClaimableItem): SerializableClaimableItem => ({
  ...item,
  amount: String(item.amount),
  ownerBalance: String(item.ownerBalance),
});

export const fromSerializableClaimableItem = (item: SerializableClaimableItem): ClaimableItem => ({
  ...item,
  amount: BigInt(item.amount),
  ownerBalance: BigInt(item.ownerBalance),
});
