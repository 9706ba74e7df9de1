import type { NetworkId } from '@/services/network/networks';
import { explainFailure } from '@/services/transactions/explainFailure';
import { hasFailed, isSent, type SendOutcome } from '@/services/transactions/send/tell/outcome';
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
  { outcome, error }: Partial<SigningResult>,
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
  if (outcome) return { ...details, ...outcomeParams(outcome) };
  const errorMessage = (error && explainFailure(error)) || 'Transaction failed';
  return { ...details, isSuccess: false, errorMessage };
}

/** The parameters that change if the payment is finished on the result screen. */
export const outcomeParams = (outcome: SendOutcome) => ({
  outcome,
  isSuccess: isSent(outcome),
  // Also shown while the outcome is unclear, so that the user can look the transaction up
  transactionId: hasFailed(outcome) ? undefined : outcome.transactionId,
});
