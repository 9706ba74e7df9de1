import type { AccountRecord } from '@/services/model/types';
import { TransactionService } from '@/services/transactions/TransactionService';
import type { TransactionRequest } from '@/services/transactions/types';
import type { NFTToken } from '@/services/nft/types';
import { transferKind, type SendAssetOption } from './assetOptions';
import type { Recipient } from '@/components/recipient/useRecipient';

/** A snapshot of the form. The payment is validated and confirmed with it, even if the form changes meanwhile. */
export interface Draft {
  account: AccountRecord | null;
  /** False for watch accounts, unless a key of the wallet can sign for them. */
  canSend: boolean;
  recipient: Recipient;
  note: string;
  /** A warning that the confirmation repeats. */
  notice?: string;
  nft?: NFTToken;
  option?: SendAssetOption;
  /** Base units. Absent if the typed text is not a valid amount. */
  amount?: bigint;
  /** Why the typed text is not a valid amount. */
  amountError?: string;
  /** Base units of the network's coin, 0 while it is unknown. */
  fee: bigint;
  mappingId?: string;
}

/** The transfer, possibly without a recipient or an amount yet. Undefined without an account or an asset. */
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
  const assetType = transferKind(option);
  return {
    ...parties,
    amount,
    assetType,
    assetId: assetType === 'asa' ? assetId : undefined,
    contractId,
    networkId,
  };
}

/** Returns base units of the network's coin, or no fee if the estimate fails. */
export async function estimateFee(request: TransactionRequest): Promise<{ fee?: bigint }> {
  try {
    return await TransactionService.estimateTransactionCost(request);
  } catch (error) {
    console.error('Failed to estimate fee:', error);
    return {};
  }
}
