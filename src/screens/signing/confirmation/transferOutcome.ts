import type { NetworkId } from '@/services/network/networks';
import { SubmissionError } from '@/services/network/node/SubmissionError';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import { explainRefusal } from '@/services/transactions/send/refusals';
import type { SigningResult } from '@/services/transactions/types';
import { findCause } from '@/utils/errors/errorCauses';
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
  outcome: Partial<SigningResult>,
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
  const { transactionId, error } = outcome;
  if (isSuccess && transactionId) return { ...details, isSuccess: true, transactionId };

  const submission = findCause(error, SubmissionError);
  const failure = { ...details, isSuccess: false };
  const message = (error && explainFailure(error)) || 'Transaction failed';
  switch (submission?.code) {
    case 'refused':
      return { ...failure, errorMessage: explainRefusal(message) };
    case 'unanswered':
      // It may have been sent all the same: then its id is what the user can look for
      return {
        ...failure,
        errorMessage: message,
        isOutcomeUnknown: true,
        transactionId: submission.transactionId,
      };
    default:
      return { ...failure, errorMessage: message };
  }
}
