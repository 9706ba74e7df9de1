import { explainFailure } from '@/services/transactions/explainFailure';
import { findCause } from '@/utils/errors/errorCauses';
import { quoteText } from '@/utils/sanitizeText';
import { SnowballApiError } from './SnowballApiService';
import { SwapServiceError } from './types';

const MAX_PROVIDER_TEXT = 120;

/** Texts of the provider's server are quoted, so that nobody takes them for messages of the wallet. */
export function explainQuoteFailure(error: Error): string {
  const apiError = findCause(error, SnowballApiError) ?? findCause(error, SwapServiceError);
  if (!apiError?.statusCode)
    return explainFailure(error) || 'Failed to get quote. Please try again.';
  // Without a text from the server, the message only consists of the status
  return apiError.message.startsWith(`HTTP ${apiError.statusCode}`)
    ? 'The swap provider gave no quote and no reason. Try again in a while, or try another amount.'
    : `The swap provider says: ${quoteText(apiError.message, MAX_PROVIDER_TEXT)}`;
}
