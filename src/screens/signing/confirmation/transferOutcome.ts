import type { NetworkId } from '@/services/network/networks';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import type { SigningResult } from '@/services/transactions/types';
import type {
  TransactionConfirmationRouteParams,
  TransactionResultRouteParams,
} from '@/navigation/routes';

/** What the result screen shows of a transfer that was signed, or failed to be. */
export function toResultParams(
  transfer: TransactionConfirmationRouteParams,
  networkId: NetworkId,
  recipientName: string,
  isSuccess: boolean,
  result: Partial<SigningResult>,
): TransactionResultRouteParams {
  const { recipient, amount, assetSymbol, assetId, assetType, contractId, tokenId } = transfer;
  const details = {
    recipient,
    recipientName,
    amount,
    assetSymbol,
    assetId,
    assetType,
    contractId,
    tokenId,
    fee: transfer.estimatedFee,
    networkId,
    homeRoute: assetType === 'arc72' ? 'NFTMain' : 'HomeMain',
  } as const;
  const { outcome, error } = result;
  if (!outcome) {
    const errorMessage = (error && explainFailure(error)) || 'Transaction failed';
    return { ...details, isSuccess: false, errorMessage };
  }
  // Of one that may have been sent, the id is what the user can look for
  const transactionId = outcome.status === 'refused' ? undefined : outcome.transactionId;
  return { ...details, isSuccess, outcome, transactionId };
}
