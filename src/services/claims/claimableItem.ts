import type { Arc200Approval } from '@/services/network/api/lodanTypes';

/** An allowance as the screens show and claim it. */
export interface ClaimableItem {
  /** The contract id and the owner, joined by an underscore. */
  id: string;
  contractId: number;
  tokenName: string;
  tokenSymbol: string;
  tokenDecimals: number;
  /** Nobody said how the token is divided, so no amount of it can be written. */
  decimalsUnknown?: true;
  tokenImageUrl?: string;
  tokenVerified: boolean;
  owner: string;
  ownerIlumoName?: string;
  amount: bigint;
  ownerBalance: bigint;
  /** The owner's balance covers the amount, and it wasn't claimed a moment ago. */
  isClaimable: boolean;
  /** It was claimed, and no round holds that yet. */
  isWaiting?: true;
  approval: Arc200Approval;
}

/** For route parameters, which hold plain values only. */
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
