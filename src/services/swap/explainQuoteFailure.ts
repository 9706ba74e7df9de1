import { explainFailure } from '@/services/transactions/send/explainFailure';
import { findCause } from '@/utils/errors/errorCauses';
import { sanitizeText } from '@/utils/sanitizeText';
import { SnowballApiError } from './SnowballApiService';

const MAX_PROVIDER_TEXT = 120;

/** Texts of the provider's server are quoted, so that nobody takes them for messages of the wallet. */
export function explainQuoteFailure(error: Error): string {
  const apiError = findCause(error, SnowballApiError);
  if (apiError?.statusCode)
    return `The swap provider says: “${sanitizeText(apiError.message, MAX_PROVIDER_TEXT)}”`;
  return explainFailure(error) || 'Failed to get quote. Please try again.';
}
