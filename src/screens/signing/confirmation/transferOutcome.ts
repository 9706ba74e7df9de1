import type { NetworkId } from '@/services/network/networks';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import type { SigningResult } from '@/services/transactions/types';
import type {
  TransactionConfirmationRouteParams,
  TransactionResultRouteParams,
} from '@/navigation/routes';

/** The parameters of the result screen, for a transfer that was sent or has failed. */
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
  // Also shown while the outcome is unknown, so that the user can look the transaction up
  const transactionId = outcome.status === 'refused' ? undefined : outcome.transactionId;
  return { ...details, isSuccess, outcome, transactionId };
}
