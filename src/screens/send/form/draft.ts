import type { AccountRecord } from '@/services/model/types';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { TransactionRequest } from '@/services/transactions/types';
import type { NFTToken } from '@/services/nft/types';
import { kindOf, type SendAssetOption } from './assetOptions';
import type { Recipient } from '@/components/recipient/useRecipient';

/**
 * All that the form says at one moment. The checks of a payment and its confirmation read the same
 * draft: what changes on the screen meanwhile is another payment.
 */
export interface Draft {
  account: AccountRecord | null;
  /** False for an account that is only watched, unless a Ledger of the wallet signs for it. */
  maySend: boolean;
  recipient: Recipient;
  note: string;
  nft?: NFTToken;
  option?: SendAssetOption;
  /** Base units; absent when the text is no amount. */
  amount?: bigint;
  /** Why the text is none. */
  amountError?: string;
  /** Base units, as shown. */
  fee: bigint;
  mappingId?: string;
}

/** The transfer as far as it is known, or nothing while it can't be told what is sent. */
export function toRequest(draft: Omit<Draft, 'fee'>): TransactionRequest | undefined {
  const { account, recipient, nft, option, amount = 0n } = draft;
  if (!account) return undefined;
  const parties = {
    from: account.address,
    to: recipient.address ?? '',
    note: draft.note || undefined,
  };
  if (nft) {
    const { contractId, tokenId, networkId } = nft;
    const token = { assetType: 'arc72', contractId, tokenId: BigInt(tokenId) } as const;
    return networkId && { ...parties, amount: 0n, ...token, networkId };
  }
  if (!option) return undefined;
  const { assetId, contractId, networkId } = option;
  const assetType = kindOf(option);
  return {
    ...parties,
    amount,
    assetType,
    assetId: assetType === 'asa' ? assetId : undefined,
    contractId,
    networkId,
  };
}

/** Base units of the network's coin; nothing when it can't be told. */
export async function estimateFee(request: TransactionRequest): Promise<{ fee?: bigint }> {
  try {
    return await TransactionService.estimateTransactionCost(request);
  } catch (error) {
    console.error('Failed to estimate fee:', error);
    return {};
  }
}
